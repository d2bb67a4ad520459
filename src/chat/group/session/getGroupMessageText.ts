import { parseMessageContent } from '@/model';
import { getMessageTextForPrompt } from '../director';

/**
 * Returns a message as text, for the AI and for previews. Returns an empty string for images and
 * recordings that have not been converted to text.
 */
export function getGroupMessageText(content: string): string {
  const action = parseMessageContent(content);
  return action.type === 'user_image' || action.type === 'user_voice'
    ? (action.completion?.trim() ?? '')
    : getMessageTextForPrompt(action);
}
