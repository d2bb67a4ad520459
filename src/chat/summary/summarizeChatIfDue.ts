import { isAwaitingModeration } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { atomStore, configAtom, getContacts } from '@/core/state';
import type { AutoSummary, Contact } from '@/model';
import { defaultMemoryEnhanceSetting } from '@/roles/contacts';
import { MessageRepository } from '@/store';
import { getSummary } from './getSummary';

/** Stores a role's settings for automatic summaries. */
export type UpdateAutoSummary = (
  field: 'autoSummary',
  value: AutoSummary,
  contactId: string,
) => void;

interface SummaryRequest {
  readonly chatId: string;
  readonly newestMessageId: string;
  readonly settings: AutoSummary;
  readonly prompt: string;
  readonly updateContact: UpdateAutoSummary;
}

/**
 * Ids of chats whose summaries are being written. Prevents a second request, which would cost money
 * again, if the user leaves a chat and returns.
 */
const summarizingChatIds = new Set<string>();

/**
 * The newest message of each chat at the time of the last failure, by chat id. The app only retries
 * after a new message. Otherwise, each re-render of the chat would repeat the request.
 */
const lastMessageIdOfFailedSummaryByChat = new Map<string, string>();

const canSummarize = ({ chatId, newestMessageId }: SummaryRequest): boolean =>
  !summarizingChatIds.has(chatId) &&
  lastMessageIdOfFailedSummaryByChat.get(chatId) !== newestMessageId;

/**
 * Returns the role's settings for automatic summaries. Roles store only what the user has changed,
 * so add the defaults.
 */
export const getSummarySettings = ({ autoSummary }: Contact): AutoSummary => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
});

/**
 * Resolves to whether the chat has enough new messages since the last summary. Counts the messages
 * in the database, because the screen may not have loaded all of them.
 */
async function hasEnoughMessages(
  chatId: string,
  { interval, lastSummarizedAt }: AutoSummary,
): Promise<boolean> {
  const newMessages = await MessageRepository.getMessages(chatId, {
    afterTime: lastSummarizedAt ?? 0,
    limit: interval,
  });
  // Ignore messages that moderation is still checking. The summary leaves them out, so they count
  // only after they were approved.
  return newMessages.filter((message) => !isAwaitingModeration(message)).length >= interval;
}

/**
 * Has the AI write a summary, and stores the summary in the role's record. Rejects if the request
 * fails.
 */
async function updateChatSummary({ chatId, prompt, updateContact }: SummaryRequest): Promise<void> {
  const signal = getChatSignal(chatId);
  summarizingChatIds.add(chatId);
  try {
    const result = await getSummary(chatId, prompt, atomStore.get(configAtom));
    // If the user has cleared the chat, discard the summary.
    if (signal.aborted) return;
    // Read the settings again, because the user may have changed them during the request.
    const role = getContacts().find(({ id }) => id === chatId);
    if (role) updateContact('autoSummary', { ...getSummarySettings(role), ...result }, chatId);
  } finally {
    summarizingChatIds.delete(chatId);
  }
}

/**
 * Updates the summary if there are enough new messages. Never rejects. After an error, the chat
 * keeps its old summary, and the app retries after the next message. The user sees no error.
 */
export async function summarizeChatIfDue(request: SummaryRequest): Promise<void> {
  const { chatId, newestMessageId, settings } = request;
  if (!canSummarize(request)) return;
  try {
    const isDue = await hasEnoughMessages(chatId, settings);
    // Check `canSummarize` again: another call may have started a summary during the database
    // query.
    if (isDue && canSummarize(request)) await updateChatSummary(request);
  } catch (error) {
    lastMessageIdOfFailedSummaryByChat.set(chatId, newestMessageId);
    logger.warning('[summary] Automatic summary failed', getErrorName(error));
  }
}

/**
 * Returns the name of an error for the log. The error's message must not be logged, because it may
 * quote the chat.
 */
const getErrorName = (error: unknown): string => (error instanceof Error ? error.name : 'unknown');
