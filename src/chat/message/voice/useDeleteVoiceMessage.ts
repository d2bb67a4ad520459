import { deleteLocalFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';

/** Returns a function that deletes the row's message, and the sound file on this device. */
export function useDeleteVoiceMessage(url: string | undefined): () => void {
  const { onDelete } = useMessageContext();
  return () => {
    onDelete?.();
    if (url) deleteLocalFile(url).catch(() => undefined);
  };
}
