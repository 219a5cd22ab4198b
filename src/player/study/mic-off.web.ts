/** Shown if the user denies access to the microphone. */
export const MIC_OFF = '麦克风没开，这一句先跳过。在浏览器里允许这个网站用麦克风就能跟读'
