import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
  setIsAudioActiveAsync,
  type AudioMode as NativeAudioMode,
} from 'expo-audio';
import { Platform } from 'react-native';
import { pauseOtherApps } from './callAudioNativeModule';
import type { AudioMode, Microphone } from './types';

interface AudioModeSettings {
  /**
   * A mode never replaces a mode with a higher priority. Otherwise, a new sound could end a
   * recording on iPhones, or close the microphone during a call.
   */
  priority: number;
  /** Only the options in which this mode differs from the defaults in `setAudioMode`. */
  options: Partial<NativeAudioMode>;
}

const CALL_AUDIO_OPTIONS: Partial<NativeAudioMode> = {
  allowsRecording: true,
  shouldPlayInBackground: true,
  interruptionMode: 'doNotMix',
};

const AUDIO_MODES: Record<AudioMode, AudioModeSettings> = {
  playback: {
    priority: 0,
    options: { interruptionMode: Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers' },
  },
  recording: { priority: 1, options: { allowsRecording: true, interruptionMode: 'doNotMix' } },
  call: { priority: 2, options: { ...CALL_AUDIO_OPTIONS, shouldRouteThroughEarpiece: true } },
  loudCall: { priority: 2, options: CALL_AUDIO_OPTIONS },
};

let currentMode: AudioMode = 'playback';

const isHigherModeActive = (mode: AudioMode): boolean =>
  AUDIO_MODES[mode].priority < AUDIO_MODES[currentMode].priority;

/** Android: resumes the sound of other apps, which is paused during a recording. */
let resumeOtherApps: (() => void) | undefined;

/**
 * Changes the audio mode, unless a mode with a higher priority is active. After a recording or a
 * call, always call `endAudioMode`, even if this function has rejected.
 */
export async function setAudioMode(mode: AudioMode): Promise<void> {
  if (isHigherModeActive(mode)) return;
  // Set `currentMode` first. While the native function is running, this value prevents other sounds
  // from changing the mode.
  currentMode = mode;
  if (mode === 'recording' && Platform.OS === 'android') resumeOtherApps ??= pauseOtherApps();
  await setAudioModeAsync({
    allowsRecording: false,
    playsInSilentMode: true,
    shouldPlayInBackground: false,
    shouldRouteThroughEarpiece: false,
    ...AUDIO_MODES[mode].options,
  });
}

/** Switches back to normal playback after a recording or a call, with or without loudspeaker. */
export async function endAudioMode(mode: 'recording' | 'call'): Promise<void> {
  if (mode === 'recording') {
    resumeOtherApps?.();
    resumeOtherApps = undefined;
  }
  // If a call has started during the recording, keep the audio mode of the call.
  if (isHigherModeActive(mode)) return;
  const wasRecording = currentMode === 'recording';
  currentMode = 'playback';
  if (wasRecording && Platform.OS === 'ios') {
    // Let other apps continue their sound. After a call, closing the microphone already does that.
    // `expo-audio` activates the audio again whenever a player or recorder starts.
    await setIsAudioActiveAsync(false).catch(() => undefined);
  }
  await setAudioMode('playback');
}

export const deviceMicrophone: Microphone = {
  async isAllowed() {
    const { granted } = await getRecordingPermissionsAsync();
    return granted;
  },
  async requestPermission() {
    const { granted } = await requestRecordingPermissionsAsync();
    return granted;
  },
};
