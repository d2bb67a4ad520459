import { isValidJson } from '@/core/app';
import { parseMessageContent } from '@/model';

/**
 * Returns the text of a message if it is a text or voice message from a role. Returns null for all
 * other types.
 */
export function extractTextToTranslate(content: string): string | null {
  if (!isValidJson(content)) return null;
  const action = parseMessageContent(content);
  const isSpoken = action.type === 'text' || action.type === 'voice_message';
  return (isSpoken && action.content) || null;
}
