import { deleteLocalFile } from '@/platform/audio';
import { useMessageContext } from '../MessageContext';

/** Deletes the row's message, and its sound from this device. */
export function useDeleteVoice(url: string | undefined): () => void {
  const { onDelete } = useMessageContext();
  return () => {
    onDelete?.();
    if (url) deleteLocalFile(url).catch(() => undefined);
  };
}
