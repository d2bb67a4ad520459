import { waitWithTimeout } from '@/core/api';
import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import type { ChatViewState } from '../types';
import { readNewestMessages } from './localPages';
import { mayHaveOlderMessages } from './mayHaveOlderMessages';
import { addLoadedMessages } from './mergeRehydratedMessages';

/**
 * How long a chat waits for a busy database before it opens with an empty list, in milliseconds.
 */
const READ_TIMEOUT_MS = 50;
/** Within this time, in milliseconds, several requests to preload a chat share one read. */
const PRELOAD_DEDUPE_INTERVAL_MS = 1000;
/**
 * The max age of preloaded messages when the chat opens, in milliseconds. Includes the time to
 * render the screen, which takes seconds on slow phones.
 */
const PRELOADED_MESSAGES_MAX_AGE_MS = 10_000;

interface PreloadedPage {
  chatId: string;
  startedAt: number;
  /** Undefined until the messages have been read, and if the database fails. */
  messages?: LocalMessage[];
}

interface MessagePreload {
  page: PreloadedPage;
  /** Resolves when `page` contains the messages, or after `READ_TIMEOUT_MS`. */
  end: Promise<void>;
}

/** Contains only the chat that was preloaded last. */
const getPreloadCache = memoizeUntilSignOut((): { preload?: MessagePreload } => ({}));

function findPreload(chatId: string, maxAgeMs: number): MessagePreload | undefined {
  const { preload } = getPreloadCache();
  const isUsable =
    preload?.page.chatId === chatId && Date.now() - preload.page.startedAt <= maxAgeMs;
  return isUsable ? preload : undefined;
}

/**
 * Reads the newest messages of a chat in advance, when the user presses or points at its row. The
 * chat then opens with these messages instead of an empty list. Never rejects.
 */
export function preloadNewestMessages(chatId: string): Promise<void> {
  const running = findPreload(chatId, PRELOAD_DEDUPE_INTERVAL_MS);
  if (running) return running.end;
  const page: PreloadedPage = { chatId, startedAt: Date.now() };
  const end = waitWithTimeout(readMessagesInto(page), READ_TIMEOUT_MS);
  getPreloadCache().preload = { page, end };
  return end;
}

async function readMessagesInto(page: PreloadedPage): Promise<void> {
  page.messages = await readNewestMessages(page.chatId).catch(() => undefined);
}

/**
 * Returns what a chat's screen can show immediately: the messages that `preloadNewestMessages` has
 * read in advance. Returns an empty object if there are none.
 */
export function getPreloadedChatState(chatId: string): Partial<ChatViewState> {
  const { messages = [] } = findPreload(chatId, PRELOADED_MESSAGES_MAX_AGE_MS)?.page ?? {};
  if (messages.length === 0) return {};
  return {
    messages: addLoadedMessages(chatId, [], messages),
    hasMore: mayHaveOlderMessages(chatId, messages.length),
    isInitialLoading: false,
  };
}

/**
 * Discards the page that was read in advance. Called when a chat has opened, since the chat then
 * loads its messages itself.
 */
export function clearPreloadedMessages(): void {
  getPreloadCache().preload = undefined;
}
