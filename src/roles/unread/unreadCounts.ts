import { store, unreadAtom, unreadDividerCountAtom } from '@/core/state';
import type { UnreadEntry } from '@/model';

/** Adds to a chat's unread count. `firstMessageId` is only stored if nothing was unread before. */
export function addUnreadMessages(
  unread: UnreadEntry[],
  contactId: string,
  amount: number,
  firstMessageId?: string,
): UnreadEntry[] {
  if (unread.some((entry) => entry.contactId === contactId)) {
    return unread.map((entry) =>
      entry.contactId === contactId ? { ...entry, count: entry.count + amount } : entry,
    );
  }
  const entry: UnreadEntry = { contactId, count: amount };
  if (firstMessageId) entry.firstMessageId = firstMessageId;
  return [...unread, entry];
}

const findEntry = (contactId: string): UnreadEntry | undefined =>
  store.get(unreadAtom).find((entry) => entry.contactId === contactId);

export const getUnreadCount = (contactId: string): number => findEntry(contactId)?.count ?? 0;

export function addUnreadCount(contactId: string, amount: number): void {
  store.set(unreadAtom, (unread) => addUnreadMessages(unread, contactId, amount));
}

export function clearUnread(contactId: string): void {
  if (!findEntry(contactId)) return;
  store.set(unreadAtom, (unread) => unread.filter((entry) => entry.contactId !== contactId));
}

export function setUnreadCount(contactId: string, count: number): void {
  const added = count - getUnreadCount(contactId);
  if (count <= 0) clearUnread(contactId);
  else if (added !== 0) addUnreadCount(contactId, added);
}

/**
 * Marks a chat as read when it opens, and remembers how many messages were unread for the divider.
 */
export function consumeUnread(contactId: string): void {
  const { count = 0, firstMessageId } = findEntry(contactId) ?? {};
  store.set(unreadDividerCountAtom, ({ [contactId]: _, ...others }) =>
    count > 0 ? { ...others, [contactId]: { count, firstMessageId } } : others,
  );
  clearUnread(contactId);
}
