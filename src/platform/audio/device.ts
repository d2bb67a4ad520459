import type { AudioMode, Microphone } from './types';

/** Does nothing, because browsers manage the sound of a page. */
export const setAudioMode = async (_mode: AudioMode): Promise<void> => undefined;
export const endAudioMode = async (_mode: 'recording' | 'call'): Promise<void> => undefined;

export const deviceMicrophone: Microphone = {
  async isAllowed() {
    // The cast is necessary, because TypeScript does not know the permission "microphone". Some
    // browsers do not know it either, and reject the query.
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
