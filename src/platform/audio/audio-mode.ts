import { setAudioModeAsync } from 'expo-audio'

// The phone has one audio mode for the whole app, so every module that makes sound imports this.
// Sound plays even on a silenced phone, continues in the background, and pauses other apps; without
// that, the system shows no now-playing controls.
setAudioModeAsync({
  playsInSilentMode: true,
  shouldPlayInBackground: true,
  interruptionMode: 'doNotMix',
}).catch(error => console.warn('[Tavolin] 音频模式没设成：', error))
