import { useEffect, useState } from 'react';
import { useAtomValue } from '@/core/state';
import { parseMessageContent, type LocalMessage, type TransferMessageContent } from '@/model';
import { MessageRepository } from '@/store';
import { openedTransferMessageAtom } from '../openMoneyTransferDetails';

type TransferMessageState =
  | { kind: 'loading' }
  /** There is no such message, or it contains no transfer. */
  | { kind: 'missing' }
  | { kind: 'found'; message: LocalMessage; transfer: TransferMessageContent };

/**
 * Returns the copy from the chat until the stored message is read. Reads the message again when
 * `lastMessageTime` changes, because the transfer may have been accepted or returned.
 */
export function useTransferMessage(
  messageId: string,
  lastMessageTime: number | undefined,
): TransferMessageState {
  const openedMessage = useAtomValue(openedTransferMessageAtom);
  /** The result of the latest database search for the message with this `id`. */
  const [readResult, setReadResult] = useState<{ id: string; message?: LocalMessage }>();

  useEffect(() => {
    let isCancelled = false;
    const readStoredMessage = async () => {
      // If the database cannot be read, keep the copy from the chat.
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
