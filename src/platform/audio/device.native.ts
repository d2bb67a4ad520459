import {
  getRecordingPermissionsAsync,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { Platform } from 'react-native';
import type { AudioMode, Microphone } from './types';

export function setAudioMode(mode: AudioMode): Promise<void> {
  const isCall = mode === 'call' || mode === 'loudCall';
  const besideOthers = Platform.OS === 'ios' ? 'mixWithOthers' : 'duckOthers';
  return setAudioModeAsync({
    allowsRecording: mode !== 'playback',
    playsInSilentMode: true,
    shouldPlayInBackground: isCall,
    shouldRouteThroughEarpiece: mode === 'call',
    interruptionMode: isCall ? 'doNotMix' : besideOthers,
  });
}

export const microphone: Microphone = {
  isAllowed: async () => (await getRecordingPermissionsAsync()).granted,
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
};
