import { waitWithTimeout } from '@/core/api';
import { EVENTS, listenToEvent } from '@/core/events';
import { getGroupByCid } from '@/core/state';
import { getDatabase, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';

/*
 * After a reload, the database can take seconds to open. These functions wait for it. The event
 * `KV_MIGRATION_COMPLETED` fires when the messages of all chats can be read.
 */

/**
 * The maximum time that a group's messages stay hidden while its local notices are loading, in
 * milliseconds.
 */
const GROUP_NOTICES_TIMEOUT_MS = 1000;

/**
 * Waits for a group's notices, such as "X has joined", which are stored only on this device. If
 * they were added after the messages are visible, the list would jump. Resolves to true if this
 * function had to wait: the caller must then read the notices from the database. Never rejects.
 */
export async function waitForGroupNotices(chatId: string): Promise<boolean> {
  if (!getGroupByCid(chatId) || shouldUseDatabase(chatId)) return false;
  let stopListening = (): void => undefined;
  const migrated = new Promise<void>((resolve) => {
    stopListening = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => resolve());
  });
  // `getDatabase` rejects if another tab uses the database. In that case, stop waiting.
  const ready = getDatabase().then(
    () => migrated,
    () => undefined,
  );
  await waitWithTimeout(ready, GROUP_NOTICES_TIMEOUT_MS).finally(stopListening);
  return true;
}

/**
 * Waits for the database if the chat has no messages yet, so that the chat keeps showing its
 * loading indicator. `useChatState` then calls `loadChat` again.
 */
export async function waitForDatabase(chat: OpenChat): Promise<void> {
  if (chat.getView().messages.length > 0 || shouldUseDatabase(chat.chatId)) return;
  // `getDatabase` rejects if another tab uses the database. In that case, stop waiting.
  await getDatabase().catch(() => undefined);
}

/** Functions that stop `runWhenDatabaseOpens` from waiting, by chat id. */
const stopFunctionsByChat = new Map<string, () => void>();

/**
 * Calls `work` once the database is open, unless the user signs out before. A later call for the
 * same chat replaces the earlier `work`. Call this function only while the database is closed,
 * since it waits for an event that may not be fired again later.
 */
export function runWhenDatabaseOpens({ chatId, session }: OpenChat, work: () => void): void {
  stopFunctionsByChat.get(chatId)?.();
  const stopListening = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => {
    stopListening();
    stopFunctionsByChat.delete(chatId);
    if (!session.aborted) work();
  });
  stopFunctionsByChat.set(chatId, stopListening);
}
