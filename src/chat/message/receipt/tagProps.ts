import { formatTime } from '@/core/i18n/formatTime';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';

/** What a tag tells of a message. */
export interface TagProps {
  /** Without one, only the mark shows. */
  createdAt?: number;
  unread?: boolean;
  recalled?: boolean;
  /** The message waits for the network. */
  waiting?: boolean;
  sender?: 'user' | 'role';
  hideReadStatus?: boolean;
  /** Of what stands inside the bubble. */
  color?: string;
}

export interface ReceiptProps extends TagProps {
  /** Shows nothing at all. */
  hideBasicInfo?: boolean;
  /** In place of the conversation's own style. */
  themeKey?: ReadReceiptStyleKey;
}

export const getTime = ({ createdAt }: TagProps): string | undefined =>
  createdAt ? formatTime(createdAt, 'HH:mm') : undefined;

/** A translation key. */
export function getReadLabel({ recalled, waiting, unread }: TagProps): string {
  if (recalled) return '已撤回';
  if (waiting) return '等待网络';
  return unread ? '未读' : '已读';
}
