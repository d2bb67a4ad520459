import { isAwaitingModeration } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { atomStore, configAtom, getContacts } from '@/core/state';
import type { AutoSummary } from '@/model';
import { defaultMemoryEnhanceSetting } from '@/roles/contacts';
import { MessageRepository } from '@/store';
import { getSummary } from './getSummary';

interface SummaryRequest {
  readonly chatId: string;
  readonly newestMessageId: string;
  /** How many new messages must arrive before the chat is summarized again. */
  readonly interval: number;
  /** The time of the newest message that the last summary includes. */
  readonly lastSummarizedAt?: number;
  readonly prompt: string;
  readonly storeSettings: (settings: AutoSummary) => void;
}

/**
 * Ids of chats whose summaries are being written. Prevents a second request, which would cost money
 * again, if the user leaves a chat and returns.
 */
const summarizingChatIds = new Set<string>();

/**
 * The newest message of each chat at the time of the last failure, by chat id. The app only retries
 * after a new message. Otherwise, it would repeat the request each time the user opens the chat.
 */
const lastMessageIdOfFailedSummaryByChat = new Map<string, string>();

const canSummarize = ({ chatId, newestMessageId }: SummaryRequest): boolean =>
  !summarizingChatIds.has(chatId) &&
  lastMessageIdOfFailedSummaryByChat.get(chatId) !== newestMessageId;

/** Roles store only the settings that the user has changed, so this function adds the defaults. */
export const addDefaultSummarySettings = (settings?: AutoSummary): AutoSummary => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...settings,
});

/**
 * Resolves to whether the chat has enough new messages since the last summary. Counts the messages
 * in the database, because the screen may not have loaded all of them.
 */
async function hasEnoughMessages({
  chatId,
  interval,
  lastSummarizedAt = 0,
}: SummaryRequest): Promise<boolean> {
  const newMessages = await MessageRepository.getMessages(chatId, {
    afterTime: lastSummarizedAt,
    // Read more than `interval` messages, because some of them may not count.
    limit: 2 * interval,
  });
  // Ignore messages that moderation is still checking. The summary leaves them out, so they count
  // only after they have been approved.
  return newMessages.filter((message) => !isAwaitingModeration(message)).length >= interval;
}

async function updateChatSummary({ chatId, prompt, storeSettings }: SummaryRequest): Promise<void> {
  const signal = getChatSignal(chatId);
  summarizingChatIds.add(chatId);
  try {
    const result = await getSummary(chatId, prompt, atomStore.get(configAtom));
    // If the user has cleared the chat, discard the summary.
    if (signal.aborted) return;
    // Add the summary to the current settings, because the user may have changed them during the
    // request.
    const role = getContacts().find(({ id }) => id === chatId);
    if (role) storeSettings({ ...addDefaultSummarySettings(role.autoSummary), ...result });
  } finally {
    summarizingChatIds.delete(chatId);
  }
}

/**
 * Updates the summary if there are enough new messages. Never rejects. After an error, the chat
 * keeps its old summary, and the app retries after the next message. The user sees no error.
 */
export async function summarizeChatIfDue(request: SummaryRequest): Promise<void> {
  if (!canSummarize(request)) return;
  try {
    const isDue = await hasEnoughMessages(request);
    // Check `canSummarize` again: another call may have started a summary during the database
    // query.
    if (isDue && canSummarize(request)) await updateChatSummary(request);
  } catch (error) {
    lastMessageIdOfFailedSummaryByChat.set(request.chatId, request.newestMessageId);
    logger.warning('[summary] Automatic summary failed', getErrorName(error));
  }
}

/**
 * Returns the name of an error for the log. The error's message must not be logged, because it may
 * quote the chat.
 */
const getErrorName = (error: unknown): string => (error instanceof Error ? error.name : 'unknown');
