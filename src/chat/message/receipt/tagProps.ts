import { formatTime } from '@/core/i18n/formatTime';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';

/** What a receipt shows about a message. */
export interface TagProps {
  /** Without a time, only the read status is shown. */
  createdAt?: number;
  unread?: boolean;
  recalled?: boolean;
  /** Whether the message is waiting for the network. */
  waiting?: boolean;
  sender?: 'user' | 'role';
  hideReadStatus?: boolean;
  /** The colour of receipts inside the bubble. */
  color?: string;
}

export interface ReceiptProps extends TagProps {
  /** Shows no receipt at all. */
  hideBasicInfo?: boolean;
  /** Replaces the style that the user has chosen for the chat. */
  themeKey?: ReadReceiptStyleKey;
}

export const getTime = ({ createdAt }: TagProps): string | undefined =>
  createdAt ? formatTime(createdAt, 'HH:mm') : undefined;

/** Returns a translation key. */
export function getReadLabel({ recalled, waiting, unread }: TagProps): string {
  if (recalled) return '已撤回';
  if (waiting) return '等待网络';
  return unread ? '未读' : '已读';
}
