import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import { mayHaveOlderMessages, readLocalMessagePage } from './localPages';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';
import type { ChatViewState } from '../types';

/**
 * How long a chat waits for a busy database before it opens with an empty list, in milliseconds.
 */
const READ_TIMEOUT_MS = 50;
/**
 * How long preloaded messages count as current, in milliseconds. After this time,
 * `preloadNewestMessages` reads the messages again.
 */
const PRELOADED_PAGE_TTL_MS = 1000;

interface PreloadedMessages {
  chatId: string;
  startedAt: number;
  /** Empty until the messages were read from the database. */
  messages: LocalMessage[];
}

/**
 * The messages of the chat that was preloaded last. `end` resolves when `page` contains these
 * messages.
 */
let preload: { page: PreloadedMessages; end: Promise<void> } | undefined;

/**
 * Reads the newest messages of a chat in advance, when the user presses or points at its row. The
 * chat then opens with these messages instead of an empty list. Calls in quick succession share one
 * read. Never rejects.
 */
export function preloadNewestMessages(chatId: string): Promise<void> {
  const now = Date.now();
  const isFresh =
    preload?.page.chatId === chatId && now - preload.page.startedAt <= PRELOADED_PAGE_TTL_MS;
  if (!preload || !isFresh) {
    const page: PreloadedMessages = { chatId, startedAt: now, messages: [] };
    preload = { page, end: fillPreloadWithNewestMessages(page) };
  }
  return preload.end;
}

async function fillPreloadWithNewestMessages(page: PreloadedMessages): Promise<void> {
  page.messages = await readNewestMessagesWithTimeout(page.chatId);
}

/**
 * Reads the newest messages of a chat. Resolves to an empty list if the database is busy or fails.
 */
const readNewestMessagesWithTimeout = (chatId: string): Promise<LocalMessage[]> =>
  Promise.race([
    readLocalMessagePage(chatId).catch(() => []),
    new Promise<LocalMessage[]>((resolve) => setTimeout(resolve, READ_TIMEOUT_MS, [])),
  ]);

/**
 * Returns what a chat's screen can show immediately: the messages that `preloadNewestMessages` has
 * read in advance. Returns an empty object if there are none.
 */
export function getPreloadedChatState(chatId: string): Partial<ChatViewState> {
  const page = preload?.page;
  if (page?.chatId !== chatId || page.messages.length === 0) return {};
  const read = applyRoleRecallLocalState(chatId, page.messages);
  const messages = mergeRehydratedMessages([], read).filter(
    ({ id }) => !undisplayedMessageIds.has(id),
  );
  return {
    messages,
    hasMore: mayHaveOlderMessages(chatId, messages.length),
    isInitialLoading: false,
  };
}

/**
 * Discards the page that was read in advance. Called when a chat has opened, since the chat then
 * loads its messages itself.
 */
export function clearPreloadedMessages(): void {
  preload = undefined;
}
