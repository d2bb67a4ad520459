import type { Contact, MemoryItem } from '@/model';

/*
 * A role's memories are a list, newest first. Older roles hold them as text instead: a memory on
 * each line, oldest first.
 */

/** Characters of one memory. */
export const MEMORY_MAX_LENGTH = 500;

export const truncateMemoryContent = (text?: string | null): string =>
  (text ?? '').trim().slice(0, MEMORY_MAX_LENGTH);

function toMemoryItem(memory: MemoryItem | string): MemoryItem {
  if (typeof memory === 'string') return { content: memory.trim() };
  const { clientMemoryTs, ...item } = memory;
  return {
    ...item,
    content: (item.content ?? '').trim(),
    ...(Number.isFinite(clientMemoryTs) ? { clientMemoryTs } : {}),
  };
}

export const normalizeMemoryList = (list?: readonly (MemoryItem | string)[] | null): MemoryItem[] =>
  (list ?? []).map(toMemoryItem).filter(({ content }) => content !== '');

export const convertMemoriesToList = (memories?: string | null): MemoryItem[] =>
  normalizeMemoryList((memories ?? '').split('\n').reverse());

export const memoryListToMemories = (list: readonly MemoryItem[]): string =>
  normalizeMemoryList(list)
    .reverse()
    .map(({ content }) => content)
    .join('\n');

type MemoryHolder = Pick<Contact, 'memoryList' | 'memories'>;

/** Everything that a role's record remembers, in whichever form. */
export function getPreferredMemoryList({ memoryList, memories }: MemoryHolder): MemoryItem[] {
  const list = Array.isArray(memoryList) ? normalizeMemoryList(memoryList) : [];
  const known = new Set(list.map(({ content }) => content));
  return [...list, ...convertMemoriesToList(memories).filter(({ content }) => !known.has(content))];
}
