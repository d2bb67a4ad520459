import { formatTime } from '@/core/i18n/formatTime';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';

/** The properties of a message that its receipt shows. */
export interface TagProps {
  /** The time of the message. If absent, only the read status is shown. */
  createdAt?: number;
  unread?: boolean;
  recalled?: boolean;
  /** Whether the message waits for the network or for moderation. */
  waiting?: boolean;
  sender?: 'user' | 'role';
  hideReadStatus?: boolean;
  /** The colour of receipts inside the bubble. */
  color?: string;
}

export interface ReceiptProps extends TagProps {
  /** Whether to show no receipt at all. */
  hideBasicInfo?: boolean;
  /** A receipt style that replaces the one of the chat. */
  themeKey?: ReadReceiptStyleKey;
}

export const getTime = ({ createdAt }: TagProps): string | undefined =>
  createdAt ? formatTime(createdAt, 'HH:mm') : undefined;

/** Returns the translation key of the read status. */
export function getReadLabel({ recalled, waiting, unread }: TagProps): string {
  if (recalled) return '已撤回';
  if (waiting) return '等待网络';
  return unread ? '未读' : '已读';
}
