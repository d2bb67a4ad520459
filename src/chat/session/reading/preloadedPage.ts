import { applyRoleRecallLocalState, undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import { getConversationId } from '@/store';
import { PAGE_SIZE, readLocalPage, resolveLocalOnlyHasMore } from './localPages';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';
import type { ChatViewState } from '../types';

/**
 * How long a chat waits for a busy database before it opens with an empty list, in milliseconds.
 */
const READ_TIMEOUT_MS = 50;
/**
 * How long a page that was read in advance can be used, in milliseconds. An older page may lack new
 * messages.
 */
const PAGE_TTL_MS = 1000;

interface PreloadedPage {
  chatId: string;
  startedAt: number;
  /** Empty until the messages were read from the database. */
  messages: LocalMessage[];
  /** Resolves when `messages` is set. */
  end: Promise<void>;
}

/** The page for the chat that opens next. */
let preload: PreloadedPage | undefined;

/**
 * Reads the newest messages of a chat in advance, when the user presses or points at its row. The
 * chat then opens with these messages instead of an empty list. Calls in quick succession share one
 * read. Never rejects.
 */
export function preloadFirstPage(chatId: string): Promise<void> {
  const isFresh = preload?.chatId === chatId && Date.now() - preload.startedAt <= PAGE_TTL_MS;
  if (!preload || !isFresh) preload = startPreload(chatId);
  return preload.end;
}

function startPreload(chatId: string): PreloadedPage {
  const started: PreloadedPage = {
    chatId,
    startedAt: Date.now(),
    messages: [],
    end: readPageWithTimeout(chatId).then((messages) => {
      started.messages = messages;
    }),
  };
  return started;
}

/**
 * Reads the newest messages of a chat. Resolves to an empty list if the database is busy or fails.
 */
const readPageWithTimeout = (chatId: string): Promise<LocalMessage[]> =>
  Promise.race([
    readLocalPage(chatId).catch(() => []),
    new Promise<LocalMessage[]>((resolve) => setTimeout(resolve, READ_TIMEOUT_MS, [])),
  ]);

/**
 * Returns the initial state of a chat screen. Empty unless `preloadFirstPage` has read messages for
 * this chat.
 */
export function getPreloadedView(chatId: string): Partial<ChatViewState> {
  if (preload?.chatId !== chatId || preload.messages.length === 0) return {};
  const read = applyRoleRecallLocalState(chatId, preload.messages);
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
  preload = undefined;
}
