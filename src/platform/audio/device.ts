import type { AudioMode, Microphone } from './types';

/** Browsers manage the sound of a page themselves. */
export const setAudioMode = async (_mode: AudioMode): Promise<void> => undefined;
export const endAudioMode = async (_mode: 'recording' | 'call'): Promise<void> => undefined;

export const microphone: Microphone = {
  async isAllowed() {
    // Some browsers do not support this name, which is also missing in TypeScript's types.
    const query = navigator.permissions?.query({ name: 'microphone' as PermissionName });
    const permission = await query?.catch(() => undefined);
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
