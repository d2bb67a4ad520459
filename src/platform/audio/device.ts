import type { AudioMode, Microphone } from './types';

/** A page has no say in where its sound goes. */
export const setAudioMode = async (_mode: AudioMode): Promise<void> => undefined;
export const endAudioMode = async (_mode: 'recording' | 'call'): Promise<void> => undefined;

export const microphone: Microphone = {
  async isAllowed() {
    // Not every browser tells it for the microphone.
    const asked = navigator.permissions?.query({ name: 'microphone' as PermissionName });
    const permission = await asked?.catch(() => undefined);
    return permission?.state === 'granted';
  },
  async requestPermission() {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      stream.getTracks().forEach((track) => track.stop());
      return true;
    } catch {
      return false;
    }
  },
};
