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
 * What matters more is left alone: a sound that begins beside a recording would end it on iPhones, and
 * one beside a call would move the role's voice or close the microphone.
 */
const WEIGHT: Record<AudioMode, number> = { playback: 0, recording: 1, call: 2, loudCall: 2 };
let current: AudioMode = 'playback';

/** Android's other apps pause for it: by themselves they would do so for a sound only. */
let silence: { remove(): void } | undefined;

export async function setAudioMode(mode: AudioMode): Promise<void> {
  if (WEIGHT[mode] < WEIGHT[current]) return;
  current = mode;
  const isCall = mode === 'call' || mode === 'loudCall';
  if (mode === 'recording' && Platform.OS === 'android') {
    silence ??= nativeCallSound?.addListener('headphonesChange', () => undefined);
  }
  const besideOthers = Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers';
  await setAudioModeAsync({
    allowsRecording: mode !== 'playback',
    playsInSilentMode: true,
    shouldPlayInBackground: isCall,
    shouldRouteThroughEarpiece: mode === 'call',
    interruptionMode: mode === 'playback' ? besideOthers : 'doNotMix',
  });
}

/** Gives the sound back to the rest of the app, once a recording or a call is over. */
export async function endAudioMode(mode: 'recording' | 'call'): Promise<void> {
  if (mode === 'recording') {
    silence?.remove();
    silence = undefined;
  }
  if (WEIGHT[mode] < WEIGHT[current]) return;
  const hasRecorded = current === 'recording';
  current = 'playback';
  if (hasRecorded && Platform.OS === 'ios') {
    // The other apps wait for it. A call's microphone does so itself.
    await setIsAudioActiveAsync(false).catch(() => undefined);
  }
  await setAudioMode('playback');
}

export const microphone: Microphone = {
  isAllowed: async () => (await getRecordingPermissionsAsync()).granted,
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
};
