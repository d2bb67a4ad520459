import { isValidJson } from '@/core/app';
import { parseMessageContent } from '@/model';

/** Returns the text of a role's text or voice message. Returns null for all other messages. */
export function extractTextToTranslate(content: string): string | null {
  if (!isValidJson(content)) return null;
  const action = parseMessageContent(content);
  const isSpoken = action.type === 'text' || action.type === 'voice_message';
  return (isSpoken && action.content) || null;
}
