import { getGroupById } from '@/core/state';

/*
 * Two ways to open a chat faster: its newest messages are read in advance, and its screen is
 * rendered in advance. The code of the chats loads later than this file, so it registers the
 * necessary functions here.
 */

/**
 * Loads a chat's newest messages. The chat only opens when the promise has resolved, so the
 * function must have a timeout and must never reject.
 */
type NewestMessagesLoader = (chatId: string) => Promise<void>;

/**
 * Loads a chat's newest messages before the chat opens. Undefined in most tests, so that chats open
 * without waiting.
 */
let loadNewestMessages: NewestMessagesLoader | undefined;

export function setNewestMessagesLoader(load: NewestMessagesLoader): void {
  loadNewestMessages = load;
}

/** Loads the newest messages of a role's or a group's chat. Never rejects. */
export async function loadNewestMessagesIntoCache(id: string): Promise<void> {
  // The messages of a group are stored under the id of its conversation (`cid`), not its own id.
  await loadNewestMessages?.(getGroupById(id)?.cid || id);
}

export const preloadChat = (id: string): void => void loadNewestMessagesIntoCache(id);

/** Opens a chat in a screen that was rendered in advance, which is faster. */
type PrerenderedChatScreenOpener = (params: Record<string, string>) => void;

let openInPrerenderedChatScreen: PrerenderedChatScreenOpener | undefined;

/**
 * Registers a chat screen that was rendered in advance. The next chat opens in this screen, which
 * is faster. Returns a function that unregisters the screen.
 */
export function registerPrerenderedChatScreenOpener(open: PrerenderedChatScreenOpener): () => void {
  openInPrerenderedChatScreen = open;
  return () => {
    // Unregister only this screen, because another screen may have been registered in the meantime.
    if (openInPrerenderedChatScreen === open) openInPrerenderedChatScreen = undefined;
  };
}

/**
 * Returns a function that opens a chat in a screen that was rendered in advance, which saves time.
 * Returns undefined if no such screen is ready.
 */
export const getPrerenderedChatScreenOpener = (): PrerenderedChatScreenOpener | undefined =>
  openInPrerenderedChatScreen;
