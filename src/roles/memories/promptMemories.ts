import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/** The text that early app versions stored for a role without memories. Chinese for "none yet". */
const NO_MEMORIES_TEXT = '暂无';

interface PromptMemoriesInput {
  /**
   * The memories as a single text, as early app versions stored them. Ignored if `memoryList` is
   * set.
   */
  memories?: string;
  memoryList?: readonly MemoryItem[];
  maxLength: number;
  maxItems?: number;
}

function joinNewestMemories(list: readonly MemoryItem[], maxLength: number): string {
  let text = '';
  for (const { content } of list) {
    const extendedText = text ? `${text}\n${content}` : content;
    if (extendedText.length > maxLength) return text || `${content.slice(0, maxLength)}...`;
    text = extendedText;
  }
  return text;
}

/**
 * Returns the newest memories that fit into a prompt, or an empty string if there are no memories.
 */
export function getPromptMemoriesText({
  memories = '',
  memoryList,
  maxLength,
  maxItems = 10,
}: PromptMemoriesInput): string {
  if (Array.isArray(memoryList)) {
    const text = joinNewestMemories(normalizeMemoryList(memoryList).slice(0, maxItems), maxLength);
    return text === NO_MEMORIES_TEXT ? '' : text;
  }
  if (memories === NO_MEMORIES_TEXT) return '';
  // The newest memories are at the end, so remove the beginning of a text that is too long. Despite
  // its position at the end, the "..." stands for the removed beginning.
  return memories.length > maxLength ? `${memories.slice(-maxLength)}...` : memories;
}
