import { parseMessageContent } from '@/model';
import { getMessageTextForPrompt } from '../director';

/**
 * Returns the text of a message, for the AI and for previews. Returns an empty string for messages
 * without text, to which the group does not reply.
 */
export function extractTextFromMessageJson(content: string): string {
  const action = parseMessageContent(content);
  // The text of an image is its description, and the text of a recording is its transcript. Both
  // are missing until the AI has written them.
  return action.type === 'user_image' || action.type === 'user_voice'
    ? (action.completion?.trim() ?? '')
    : getMessageTextForPrompt(action);
}
