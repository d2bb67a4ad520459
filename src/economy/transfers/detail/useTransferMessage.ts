import { useEffect, useState } from 'react';
import { useAtomValue } from '@/core/state';
import {
  parseMessageContent,
  type Contact,
  type LocalMessage,
  type TransferMessageContent,
} from '@/model';
import { MessageRepository } from '@/store';
import { openedTransferMessageAtom } from '../openMoneyTransferDetails';

type TransferMessageState =
  | { kind: 'loading' }
  /** There is no such message, or it contains no transfer. */
  | { kind: 'missing' }
  | { kind: 'found'; message: LocalMessage; transfer: TransferMessageContent };

/**
 * Reads the message about a transfer from the database. Returns the chat's copy of the message
 * while the database is being read, or if it cannot be read.
 */
export function useTransferMessage(
  messageId: string,
  contact: Contact | undefined,
): TransferMessageState {
  // Whoever accepts or returns the transfer also sends a message, so read the transfer again after
  // each new message.
  const lastMessageTime = contact?.lastMessageTime;
  const openedMessage = useAtomValue(openedTransferMessageAtom);
  /** The result of the latest database search for the message with this `id`. */
  const [readResult, setReadResult] = useState<{ id: string; message?: LocalMessage }>();

  useEffect(() => {
    let isCancelled = false;
    const readStoredMessage = async () => {
      const storedMessage = await MessageRepository.getById(messageId).catch(() => null);
      if (!isCancelled) setReadResult({ id: messageId, message: storedMessage ?? undefined });
    };
    void readStoredMessage();
    return () => {
      isCancelled = true;
    };
  }, [messageId, lastMessageTime]);

  const hasRead = readResult?.id === messageId;
  const storedMessage = hasRead ? readResult.message : undefined;
  const copyFromChat = openedMessage?.id === messageId ? openedMessage : undefined;
  const message = storedMessage ?? copyFromChat;
  if (!message) return { kind: hasRead ? 'missing' : 'loading' };
  const transfer = parseMessageContent(message.content);
  return transfer.type === 'transfer' ? { kind: 'found', message, transfer } : { kind: 'missing' };
}
