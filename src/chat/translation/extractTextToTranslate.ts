import { isValidJson } from '@/core/app';
import { readContent } from '@/model';

/** What a message of a role says in words, or null when it says nothing that way. */
export function extractTextToTranslate(content: string): string | null {
  if (!isValidJson(content)) return null;
  const action = readContent(content);
  const isSpoken = action.type === 'text' || action.type === 'voice_message';
  return (isSpoken && action.content) || null;
}
