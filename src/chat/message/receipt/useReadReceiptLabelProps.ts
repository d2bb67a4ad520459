import { useMessageContext } from '../MessageContext';
import type { ReadReceiptLabelProps } from './receiptTagProps';

export function useReadReceiptLabelProps(): Pick<
  ReadReceiptLabelProps,
  'createdAt' | 'unread' | 'waiting' | 'hideReadStatus'
> {
  const { message, contact, unread, delivery, hideReadStatus } = useMessageContext();
  const isWaiting = delivery === 'waiting';
  // A deleted role cannot read messages, so hide the read status.
  const isRoleGone = Boolean(contact?.deleted || contact?.sourceDeleted);
  return {
    createdAt: message.createdAt,
    unread,
    waiting: isWaiting,
    hideReadStatus: hideReadStatus || (isRoleGone && !isWaiting),
  };
}
