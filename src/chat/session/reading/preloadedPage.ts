import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import { getConversationId } from '@/store';
import { PAGE_SIZE, readLocalPage, resolveLocalOnlyHasMore } from './localPages';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';
import type { ChatView } from '../types';

interface PreloadedPage {
  chatId: string;
  messages: LocalMessage[];
}

/**
 * How long a chat waits for a busy database before it opens with an empty list, in milliseconds.
 */
const READ_TIMEOUT_MS = 50;
/**
 * How long a page that was read in advance can be used, in milliseconds. An older page may lack new
 * messages.
 */
const PAGE_TTL_MS = 1000;

/**
 * The page for the chat that opens next. Set by `preloadFirstPage`, and removed by
 * `clearPreloadedPage`.
 */
let preloadedPage: PreloadedPage | undefined;
/** The last call of `preloadFirstPage`, so that calls in quick succession share one read. */
let runningPreload: { chatId: string; since: number; end: Promise<void> } | undefined;

/**
 * Reads the newest messages of a chat in advance, when the user presses or points at its row. The
 * chat then opens with these messages instead of an empty list. Never rejects.
 */
export function preloadFirstPage(chatId: string): Promise<void> {
  if (runningPreload?.chatId !== chatId || Date.now() - runningPreload.since > PAGE_TTL_MS) {
    runningPreload = { chatId, since: Date.now(), end: readWithTimeout(chatId) };
  }
  return runningPreload.end;
}

async function readWithTimeout(chatId: string): Promise<void> {
  preloadedPage = undefined;
  const page = await Promise.race([
    readLocalPage(chatId).then(
      (messages) => ({ chatId, messages }),
      () => undefined,
    ),
    new Promise<undefined>((resolve) => setTimeout(resolve, READ_TIMEOUT_MS, undefined)),
  ]);
  if (runningPreload?.chatId === chatId) preloadedPage = page;
}

/**
 * Returns the initial state of a chat screen. Empty unless `preloadFirstPage` has read messages for
 * this chat.
 */
export function getPreloadedView(chatId: string): Partial<ChatView> {
  if (preloadedPage?.chatId !== chatId || preloadedPage.messages.length === 0) return {};
  const read = applyRoleRecallLocalState(chatId, preloadedPage.messages);
  const messages = mergeRehydratedMessages([], read).filter(
    ({ id }) => !undisplayedMessageIds.has(id),
  );
  const hasConversation = Boolean(getConversationId(chatId));
  return {
    messages,
    hasMore: resolveLocalOnlyHasMore(messages.length, PAGE_SIZE, hasConversation),
    isInitialLoading: false,
  };
}

/**
 * Discards the page that was read in advance. Called when a chat has opened, since the chat then
 * loads its messages itself.
 */
export function clearPreloadedPage(): void {
  preloadedPage = undefined;
  runningPreload = undefined;
}
