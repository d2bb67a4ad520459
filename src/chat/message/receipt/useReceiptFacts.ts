import { useMessageContext } from '../MessageContext';
import type { TagProps } from './tagProps';

/** What a tag tells of the row's message. */
export function useReceiptFacts(): Pick<
  TagProps,
  'createdAt' | 'unread' | 'waiting' | 'hideReadStatus'
> {
  const { message, unread, delivery, hideReadStatus } = useMessageContext();
  return {
    createdAt: message.createdAt,
    unread,
    waiting: delivery === 'waiting',
    hideReadStatus,
  };
}
