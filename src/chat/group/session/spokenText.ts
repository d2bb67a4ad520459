import { parseMessageContent } from '@/model';
import { getMessageText } from '../director';

/** Returns what a message says as text. The group does not reply to messages without any. */
export function getReadableText(content: string): string {
  const action = parseMessageContent(content);
  // Images and recordings have a description or a transcript as soon as they are recognized.
  return action.type === 'user_image' || action.type === 'user_voice'
    ? (action.completion?.trim() ?? '')
    : getMessageText(action);
}
