/** Shown if the user denies access to the microphone. */
export const MIC_OFF =
  '麦克风没开，这一句先跳过。到系统「设置 › 应用 › Tavolin › 权限」打开麦克风就能跟读'
