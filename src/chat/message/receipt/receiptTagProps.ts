import { formatTime } from '@/core/i18n/formatTime';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';

/** What a read receipt needs to know about its message. */
export interface ReadReceiptLabelProps {
  /** The time of the message. If undefined, only the read status is shown. */
  createdAt?: number;
  unread?: boolean;
  recalled?: boolean;
  /** Whether the message waits for the network or for moderation. */
  waiting?: boolean;
  sender?: 'user' | 'role';
  hideReadStatus?: boolean;
  /** The text colour of receipts inside the bubble. */
  color?: string;
}

export interface ReadReceiptProps extends ReadReceiptLabelProps {
  /**
   * Whether to hide both the time and the read status, so that nothing of the receipt is left. To
   * hide only the read status, use `hideReadStatus`.
   */
  hideBasicInfo?: boolean;
  /** A receipt style that overrides the style of the chat. */
  themeKey?: ReadReceiptStyleKey;
}

export const formatMessageTime = ({ createdAt }: ReadReceiptLabelProps): string | undefined =>
  createdAt ? formatTime(createdAt, 'HH:mm') : undefined;

export function getReadStatusTranslationKey({
  recalled,
  waiting,
  unread,
}: ReadReceiptLabelProps): string {
  if (recalled) return '已撤回';
  if (waiting) return '等待网络';
  return unread ? '未读' : '已读';
}
