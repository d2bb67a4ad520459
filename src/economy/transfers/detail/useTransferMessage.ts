import { useEffect, useState } from 'react';
import { store } from '@/core/state';
import { readContent, type LocalMessage, type TransferAction } from '@/model';
import { MessageRepository } from '@/store';
import { openedTransferAtom } from '../openTransfer';

const readOpened = (messageId: string): LocalMessage | undefined => {
  const opened = store.get(openedTransferAtom);
  return opened?.id === messageId ? opened : undefined;
};

/** A message's transfer as the device knows it. It may have been answered since it was drawn. */
export function useTransferMessage(messageId = '') {
  const [message, setMessage] = useState(() => readOpened(messageId));
  const [isLoading, setIsLoading] = useState(message === undefined);

  useEffect(() => {
    let isWanted = true;
    const read = async () => {
      // Without the store, what was handed over is all there is.
      const stored = await MessageRepository.getById(messageId).catch(() => null);
      if (!isWanted) return;
      if (stored) setMessage(stored);
      setIsLoading(false);
    };
    void read();
    return () => {
      isWanted = false;
    };
  }, [messageId]);

  const action = message && readContent(message.content);
  const transfer: TransferAction | undefined = action?.type === 'transfer' ? action : undefined;
  return { message, transfer, isLoading };
}
