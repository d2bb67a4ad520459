import { getGroupById } from '@/core/state';

/**
 * Loads a chat's newest messages into the cache. A chat opens only when the promise has resolved, so
 * the function must have a timeout and must never reject.
 */
type NewestMessagesLoader = (chatId: string) => Promise<void>;

/** Undefined until `setNewestMessagesLoader` is called. Until then, chats are not preloaded. */
let loadNewestMessages: NewestMessagesLoader | undefined;

/**
 * Registers the function that loads messages. This file cannot import the function, because
 * `src/roles` must not depend on `src/chat`.
 */
export function setNewestMessagesLoader(load: NewestMessagesLoader): void {
  loadNewestMessages = load;
}

/**
 * Loads the newest messages of a role's or a group's chat in advance, so that the chat does not open
 * empty. Never rejects.
 */
export async function preloadChat(id: string): Promise<void> {
  // The messages of a group are stored under the id of its conversation (`cid`), not its own id.
  await loadNewestMessages?.(getGroupById(id)?.cid || id);
}
