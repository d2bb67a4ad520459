import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { AudioMode, Microphone } from './types';

/**
 * What matters more is left alone: a sound that begins beside a recording would end it on iPhones, and
 * one beside a call would move the role's voice or close the microphone.
 */
const WEIGHT: Record<AudioMode, number> = { playback: 0, recording: 1, call: 2, loudCall: 2 };
let current: AudioMode = 'playback';

export async function setAudioMode(mode: AudioMode): Promise<void> {
  if (WEIGHT[mode] < WEIGHT[current]) return;
  current = mode;
  const isCall = mode === 'call' || mode === 'loudCall';
  const besideOthers = Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers';
  await setAudioModeAsync({
    allowsRecording: mode !== 'playback',
    playsInSilentMode: true,
    shouldPlayInBackground: isCall,
    shouldRouteThroughEarpiece: mode === 'call',
    interruptionMode: isCall ? 'doNotMix' : besideOthers,
  });
}

/** Gives the sound back to the rest of the app, once a recording or a call is over. */
export async function endAudioMode(mode: 'recording' | 'call'): Promise<void> {
  if (WEIGHT[mode] < WEIGHT[current]) return;
  current = 'playback';
  await setAudioMode('playback');
}

export const microphone: Microphone = {
  isAllowed: async () => (await getRecordingPermissionsAsync()).granted,
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
};
