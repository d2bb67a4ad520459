import { deleteLocalFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';

/** Returns a function that deletes the row's message, and the sound file on this device. */
export function useDeleteVoiceMessage(url: string | undefined): () => void {
  const { onDelete } = useMessageContext();
  return () => {
    onDelete?.();
    // A file that cannot be deleted does no harm: nothing refers to it any more.
    if (url) deleteLocalFile(url).catch(() => undefined);
  };
}
