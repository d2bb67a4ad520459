import { parseMessageContent } from '@/model';
import { getMessageTextForPrompt } from '../director';

/**
 * Returns the text of a message of any kind, for the AI and for previews: what the user has
 * written, or a description of a sticker or nudge. `content` is plain text or JSON. Returns an
 * empty string for images and recordings that have not been converted to text yet.
 */
export function getGroupMessageText(content: string): string {
  const action = parseMessageContent(content);
  return action.type === 'user_image' || action.type === 'user_voice'
    ? (action.completion?.trim() ?? '')
    : getMessageTextForPrompt(action);
}
