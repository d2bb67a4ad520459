import { getUserId } from '@/core/profile';
import { i18n } from '@/core/i18n';
import { parseMessageContent, type Contact, type LocalMessage } from '@/model';
import { generateLastMessageInfo } from '@/roles/unread';

/** Returns a one-line summary of a message of any type. */
export function getMessageTextForScreenReaders(message: LocalMessage, contact?: Contact): string {
  const action = parseMessageContent(message.content);
  if (action.type === 'voice_message') return `${i18n.t('[语音]')} ${action.content ?? ''}`.trim();
  return generateLastMessageInfo(message, getUserId(), contact).lastMessage;
}
