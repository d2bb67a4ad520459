import type { MemoryItem } from '@/model';
import { normalizeMemoryList } from './memoryList';

/** What a role without memories holds as text. */
const NO_MEMORIES = '暂无';

interface PromptMemories {
  /** The older form, read only when there is no list. */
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

/** What a role remembers, as far as a prompt has room for it; empty when that is nothing. */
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
  // The newest lines stand last.
  return memories.length > maxLength ? `${memories.slice(-maxLength)}...` : memories;
}
