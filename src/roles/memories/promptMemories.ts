import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/** The text of older roles without memories, "none yet". */
const NO_MEMORIES = '暂无';

interface PromptMemories {
  /** The older format, used only if there is no list. */
  memories?: string;
  memoryList?: readonly MemoryItem[];
  maxLength: number;
  maxItems?: number;
}

function joinNewest(list: readonly MemoryItem[], maxLength: number): string {
  let text = '';
  for (const { content } of list) {
    const longer = text ? `${text}\n${content}` : content;
    if (longer.length > maxLength) return text || `${content.slice(0, maxLength)}...`;
    text = longer;
  }
  return text;
}

/** Returns the newest memories that fit into a prompt, or an empty string if there are none. */
export function getPromptMemoriesText({
  memories = '',
  memoryList,
  maxLength,
  maxItems = 10,
}: PromptMemories): string {
  if (Array.isArray(memoryList)) {
    const text = joinNewest(normalizeMemoryList(memoryList).slice(0, maxItems), maxLength);
    return text === NO_MEMORIES ? '' : text;
  }
  if (memories === NO_MEMORIES) return '';
  // Keep the end of the text, which has the newest memories.
  return memories.length > maxLength ? `${memories.slice(-maxLength)}...` : memories;
}
