import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
  setIsAudioActiveAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import { nativeCallSound } from './nativeCallSound';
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

const hasLowerPriority = (mode: AudioMode): boolean =>
  AUDIO_MODE_PRIORITY[mode] < AUDIO_MODE_PRIORITY[currentMode];

/** Lets other Android apps resume their sound. Undefined if they are not paused. */
let resumeOtherApps: (() => void) | undefined;

/**
 * Pauses the sound of other Android apps. `expo-audio` pauses them only while it plays a sound, not
 * while it records.
 */
function pauseOtherApps(): void {
  if (resumeOtherApps) return;
  // Add a listener that does nothing, because the native module pauses other apps while this event
  // has a listener.
  const subscription = nativeCallSound?.addListener('headphonesChange', () => undefined);
  resumeOtherApps = () => {
    subscription?.remove();
    resumeOtherApps = undefined;
  };
}

export async function setAudioMode(mode: AudioMode): Promise<void> {
  if (hasLowerPriority(mode)) return;
  // Set `currentMode` before the native function has changed the mode. Otherwise, another sound
  // could change the mode in the meantime. If the native function fails, `currentMode` still keeps
  // this value until `endAudioMode` is called.
  currentMode = mode;
  const isCall = mode === 'call' || mode === 'loudCall';
  if (mode === 'recording' && Platform.OS === 'android') pauseOtherApps();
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
  if (mode === 'recording') resumeOtherApps?.();
  // If a call has replaced the recording, keep the mode of the call.
  if (hasLowerPriority(mode)) return;
  const wasRecording = currentMode === 'recording';
  currentMode = 'playback';
  if (wasRecording && Platform.OS === 'ios') {
    // Let other apps resume their sound. After a call, this is not necessary, because closing the
    // call's microphone has the same effect.
    await setIsAudioActiveAsync(false).catch(() => undefined);
  }
  await setAudioMode('playback');
}

export const microphonePermission: Microphone = {
  async isAllowed() {
    const { granted } = await getRecordingPermissionsAsync();
    return granted;
  },
  async requestPermission() {
    const { granted } = await requestRecordingPermissionsAsync();
    return granted;
  },
};
