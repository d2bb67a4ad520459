import { useMessageContext } from '../MessageContext';
import type { TagProps } from './tagProps';

/** What a tag tells of the row's message. */
export function useReceiptFacts(): Pick<
  TagProps,
  'createdAt' | 'unread' | 'waiting' | 'hideReadStatus'
> {
  const { message, contact, unread, delivery, hideReadStatus } = useMessageContext();
  const isWaiting = delivery === 'waiting';
  // Nobody is left who could have read it.
  const isRoleGone = Boolean(contact?.deleted || contact?.sourceDeleted);
  return {
    createdAt: message.createdAt,
    unread,
    waiting: isWaiting,
    hideReadStatus: hideReadStatus || (isRoleGone && !isWaiting),
  };
}
