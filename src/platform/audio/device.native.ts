import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { AudioMode, Microphone } from './types';

export const setAudioMode = (mode: AudioMode): Promise<void> =>
  setAudioModeAsync({
    allowsRecording: mode === 'recording',
    playsInSilentMode: true,
    shouldPlayInBackground: false,
    shouldRouteThroughEarpiece: false,
    interruptionMode: Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers',
  });

export const microphone: Microphone = {
  isAllowed: async () => (await getRecordingPermissionsAsync()).granted,
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
};
