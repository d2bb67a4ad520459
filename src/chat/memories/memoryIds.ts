import type { MemoryItem } from '@/model';

/** Whether the memory has an id. Memories without an id have never been sent to the server. */
export const hasMemoryId = ({ id, clientMemoryId }: MemoryItem): boolean =>
  Boolean(id || clientMemoryId);

export const isSameMemory = (one: MemoryItem, other: MemoryItem): boolean =>
  Boolean(
    (one.clientMemoryId && one.clientMemoryId === other.clientMemoryId) ||
    (one.id && one.id === other.id),
  );

export function getMemoryRenderKey({
  id,
  clientMemoryId,
  clientMemoryTs,
  content,
}: MemoryItem): string {
  if (id) return `id-${id}`;
  if (clientMemoryId) return `client-${clientMemoryId}`;
  return typeof clientMemoryTs === 'number' ? `ts-${clientMemoryTs}` : `content-${content}`;
}
