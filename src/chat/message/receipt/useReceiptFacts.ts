import { useMessageContext } from '../MessageContext';
import type { TagProps } from './tagProps';

/** Returns the properties of the row's message that receipts show. */
export function useReceiptFacts(): Pick<
  TagProps,
  'createdAt' | 'unread' | 'waiting' | 'hideReadStatus'
> {
  const { message, contact, unread, delivery, hideReadStatus } = useMessageContext();
  const isWaiting = delivery === 'waiting';
  // Deleted roles cannot read messages, so hide the read status.
  const isRoleGone = Boolean(contact?.deleted || contact?.sourceDeleted);
  return {
    createdAt: message.createdAt,
    unread,
    waiting: isWaiting,
    hideReadStatus: hideReadStatus || (isRoleGone && !isWaiting),
  };
}
