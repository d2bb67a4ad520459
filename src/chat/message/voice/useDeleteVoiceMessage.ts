import { deleteLocalFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';

/** Returns a function that deletes the row's message and its audio file on this device. */
export function useDeleteVoiceMessage(url: string | undefined): () => void {
  const { onDelete } = useMessageContext();
  return () => {
    onDelete?.();
    // Ignore errors: no message refers to the file any more.
    if (url) deleteLocalFile(url).catch(() => undefined);
  };
}
