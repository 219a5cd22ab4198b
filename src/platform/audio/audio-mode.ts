import { setAudioModeAsync } from 'expo-audio'

// The phone has one audio mode for the whole app, so whatever makes sound imports this. Sound
// comes with a silenced phone too, goes on in the background, and pauses other apps, without
// which the system shows no card.
setAudioModeAsync({
  playsInSilentMode: true,
  shouldPlayInBackground: true,
  interruptionMode: 'doNotMix',
}).catch(error => console.warn('[Tavolin] 音频模式没设成：', error))
