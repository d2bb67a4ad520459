import type { WritableAtom } from 'jotai';
import { atomStore, getContacts } from '@/core/state';

type ItemQueueAtom<Item> = WritableAtom<Item[] | null, [Item | null], void>;

/**
 * Removes and returns the queued items, such as bought gifts, whose roles are loaded. All other
 * items stay in `queueAtom` until their roles are loaded.
 */
export function dequeueItemsOfLoadedContacts<Item extends { contactId: string }>(
  queueAtom: ItemQueueAtom<Item>,
): Item[] {
  const waiting = atomStore.get(queueAtom) ?? [];
  const roleIds = new Set(getContacts().map(({ id }) => id));
  const taken = waiting.filter(({ contactId }) => roleIds.has(contactId));
  if (taken.length === 0) return [];
  atomStore.set(queueAtom, null);
  waiting.filter((item) => !taken.includes(item)).forEach((item) => atomStore.set(queueAtom, item));
  return taken;
}
