import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
  setIsAudioActiveAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import { nativeCallSound } from '../call-room/nativeCallSound';
import type { AudioMode, Microphone } from './types';

/**
 * The priority of each audio mode. A mode never replaces a mode with a higher priority. Otherwise,
 * a sound that starts during a recording would end the recording on iPhones. During a call, it
 * would change where the role's voice is played, or close the microphone.
 */
const AUDIO_MODE_PRIORITY: Record<AudioMode, number> = {
  playback: 0,
  recording: 1,
  call: 2,
  loudCall: 2,
};
let currentMode: AudioMode = 'playback';

/**
 * While this listener exists, the native module pauses other Android apps. `expo-audio` pauses them
 * only while it plays a sound, not while it records.
 */
let otherAppsPause: { remove(): void } | undefined;

export async function setAudioMode(mode: AudioMode): Promise<void> {
  if (AUDIO_MODE_PRIORITY[mode] < AUDIO_MODE_PRIORITY[currentMode]) return;
  currentMode = mode;
  const isCall = mode === 'call' || mode === 'loudCall';
  if (mode === 'recording' && Platform.OS === 'android') {
    otherAppsPause ??= nativeCallSound?.addListener('headphonesChange', () => undefined);
  }
  const playbackInterruption = Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers';
  await setAudioModeAsync({
    allowsRecording: mode !== 'playback',
    playsInSilentMode: true,
    shouldPlayInBackground: isCall,
    shouldRouteThroughEarpiece: mode === 'call',
    interruptionMode: mode === 'playback' ? playbackInterruption : 'doNotMix',
  });
}

/** Returns to the mode "playback" after a recording or a call. */
export async function endAudioMode(mode: 'recording' | 'call'): Promise<void> {
  if (mode === 'recording') {
    otherAppsPause?.remove();
    otherAppsPause = undefined;
  }
  if (AUDIO_MODE_PRIORITY[mode] < AUDIO_MODE_PRIORITY[currentMode]) return;
  const wasRecording = currentMode === 'recording';
  currentMode = 'playback';
  if (wasRecording && Platform.OS === 'ios') {
    // Let other apps resume their sound. After a call, closing the call's microphone does this.
    await setIsAudioActiveAsync(false).catch(() => undefined);
  }
  await setAudioMode('playback');
}

export const microphone: Microphone = {
  async isAllowed() {
    const { granted } = await getRecordingPermissionsAsync();
    return granted;
  },
  async requestPermission() {
    const { granted } = await requestRecordingPermissionsAsync();
    return granted;
  },
};
