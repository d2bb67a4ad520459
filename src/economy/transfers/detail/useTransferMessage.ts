import { useEffect, useState } from 'react';
import { atomStore } from '@/core/state';
import { parseMessageContent, type LocalMessage, type TransferMessageContent } from '@/model';
import { MessageRepository } from '@/store';
import { openedTransferMessageAtom } from '../openMoneyTransferDetails';

const getOpenedTransferMessage = (messageId: string): LocalMessage | undefined => {
  const openedMessage = atomStore.get(openedTransferMessageAtom);
  return openedMessage?.id === messageId ? openedMessage : undefined;
};

/**
 * Reads the message that contains a transfer. First returns the copy from the chat, and then the
 * stored message, because the transfer may have been accepted or returned since.
 */
export function useTransferMessage(messageId = '') {
  const [message, setMessage] = useState(() => getOpenedTransferMessage(messageId));
  const [isLoading, setIsLoading] = useState(message === undefined);

  useEffect(() => {
    let isCancelled = false;
    const readStoredMessage = async () => {
      // If the database cannot be read, keep the copy from the chat.
      const storedMessage = await MessageRepository.getById(messageId).catch(() => null);
      if (isCancelled) return;
      if (storedMessage) setMessage(storedMessage);
      setIsLoading(false);
    };
    void readStoredMessage();
    return () => {
      isCancelled = true;
    };
  }, [messageId]);

  const action = message ? parseMessageContent(message.content) : undefined;
  const transfer: TransferMessageContent | undefined =
    action?.type === 'transfer' ? action : undefined;
  return { message, transfer, isLoading };
}
