import { atomStore, unreadAtom, unreadDividerCountAtom } from '@/core/state';
import type { UnreadEntry } from '@/model';

/**
 * Returns the unread counts after adding `amount` to the count of a chat. `firstMessageId` is the
 * first unread message, so later calls do not replace this id.
 */
export function increaseUnreadCount(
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

/** Returns undefined if the chat has no unread messages. */
const findUnreadEntry = (contactId: string): UnreadEntry | undefined =>
  atomStore.get(unreadAtom).find((entry) => entry.contactId === contactId);

export const getUnreadCount = (contactId: string): number => findUnreadEntry(contactId)?.count ?? 0;

export function addUnreadCount(contactId: string, amount: number): void {
  atomStore.set(unreadAtom, (unread) => increaseUnreadCount(unread, contactId, amount));
}

export function clearUnread(contactId: string): void {
  if (!findUnreadEntry(contactId)) return;
  atomStore.set(unreadAtom, (unread) => unread.filter((entry) => entry.contactId !== contactId));
}

export function setUnreadCount(contactId: string, count: number): void {
  if (count <= 0) {
    clearUnread(contactId);
    return;
  }
  const difference = count - getUnreadCount(contactId);
  if (difference !== 0) addUnreadCount(contactId, difference);
}

/**
 * Marks a chat as read when it opens. Before that, copies the unread count to
 * `unreadDividerCountAtom`, for the divider above the new messages.
 */
export function consumeUnread(contactId: string): void {
  const { count = 0, firstMessageId } = findUnreadEntry(contactId) ?? {};
  atomStore.set(unreadDividerCountAtom, ({ [contactId]: _previous, ...others }) =>
    count > 0 ? { ...others, [contactId]: { count, firstMessageId } } : others,
  );
  clearUnread(contactId);
}

/**
 * Marks the new messages of an open chat as read, and shows the divider above them. Without new
 * messages, the divider does not change.
 */
export function markOpenChatAsRead(contactId: string): void {
  if (getUnreadCount(contactId) > 0) consumeUnread(contactId);
}
