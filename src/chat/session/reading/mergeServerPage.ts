import type { LocalMessage } from '@/model';
import type { ChatHistoryMessagePage } from '@/store/sync';

interface ShownListAndNewMessages {
  shown: readonly LocalMessage[];
  page: Pick<ChatHistoryMessagePage, 'messages' | 'repaired' | 'clearMessagesTs'>;
  /** Messages in the database that `shown` and `page` may lack, such as notices in groups. */
  stored: readonly LocalMessage[];
  /** The time at which the list begins. Earlier messages are shown when the user scrolls up. */
  listStart: number;
}

/**
 * Returns how the list changes when a page from the server arrives: `remaining` are the shown
 * messages that stay, and `added` are the messages to add or to update.
 */
export function mergeServerPage({ shown, page, stored, listStart }: ShownListAndNewMessages): {
  remaining: LocalMessage[];
  added: LocalMessage[];
} {
  const isInList = ({ createdAt }: LocalMessage) => createdAt >= listStart;
  // The user may have cleared the chat on another device.
  const isCleared = ({ createdAt }: LocalMessage) => createdAt <= page.clearMessagesTs;
  const remaining = shown.filter((message) => isInList(message) && !isCleared(message));
  const added = [...stored, ...page.messages].filter(isInList);
  // `page.repaired` contains messages whose quotes are now complete. Ignore those not in the list.
  const listIds = new Set([...remaining, ...added].map(({ id }) => id));
  const repaired = page.repaired.filter(({ id }) => listIds.has(id));
  return { remaining, added: [...added, ...repaired] };
}
