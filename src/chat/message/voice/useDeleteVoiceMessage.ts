import { deleteSoundFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';

/** Returns a function that deletes the voice message, and its audio file on this device. */
export function useDeleteVoiceMessage(url: string | undefined): () => void {
  const { onDelete } = useMessageContext();
  return () => {
    onDelete?.();
    // Ignore errors: a remaining file does no harm, because no message refers to it any more.
    if (url) deleteSoundFile(url).catch(() => undefined);
  };
}
