import type { Contact, MemoryItem } from '@/model';

/*
 * A role's memories are in `memoryList`, newest first. Older roles have the text `memories`
 * instead, with one memory on each line, oldest first.
 */

export const MEMORY_MAX_LENGTH = 500;

export const truncateMemoryContent = (text?: string | null): string =>
  (text ?? '').trim().slice(0, MEMORY_MAX_LENGTH);

function normalizeMemoryItem(memory: MemoryItem | string): MemoryItem {
  if (typeof memory === 'string') return { content: memory.trim() };
  const { clientMemoryTs, ...item } = memory;
  return {
    ...item,
    content: (item.content ?? '').trim(),
    ...(Number.isFinite(clientMemoryTs) ? { clientMemoryTs } : {}),
  };
}

export const normalizeMemoryList = (list?: readonly (MemoryItem | string)[] | null): MemoryItem[] =>
  (list ?? []).map(normalizeMemoryItem).filter(({ content }) => content !== '');

export const convertMemoriesToList = (memories?: string | null): MemoryItem[] =>
  normalizeMemoryList((memories ?? '').split('\n').reverse());

/** Converts a list to the text format of older roles: one memory on each line, oldest first. */
export const memoryListToMemories = (list: readonly MemoryItem[]): string =>
  normalizeMemoryList(list)
    .reverse()
    .map(({ content }) => content)
    .join('\n');

type ContactMemoryFields = Pick<Contact, 'memoryList' | 'memories'>;

/**
 * Returns the memories in a role's record, without duplicates. A record may contain them as a list
 * (`memoryList`), as a text (`memories`), or as both.
 */
export function getPreferredMemoryList({
  memoryList,
  memories,
}: ContactMemoryFields): MemoryItem[] {
  const list = Array.isArray(memoryList) ? normalizeMemoryList(memoryList) : [];
  const knownTexts = new Set(list.map(({ content }) => content));
  return [
    ...list,
    ...convertMemoriesToList(memories).filter(({ content }) => !knownTexts.has(content)),
  ];
}
