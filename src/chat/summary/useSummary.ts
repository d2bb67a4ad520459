import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { isAwaitingModeration } from '@/ai';
import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { getSummaryPrompt } from '@/core/remote-config';
import {
  configAtom,
  getContacts,
  immersiveRoleplayEnabledMapAtom,
  store,
  useAtomValue,
} from '@/core/state';
import type { AutoSummary, Contact } from '@/model';
import { defaultMemoryEnhanceSetting } from '@/roles/contacts';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getSummary } from './getSummary';

type UpdateSummary = (field: 'autoSummary', value: AutoSummary, contactId?: string) => void;

interface SummaryOptions {
  chatId: string;
  contact?: Contact;
  /** Undefined if the chat is empty or its newest messages are not loaded. */
  newestMessageId?: string;
  updateContact: UpdateSummary;
}

/** The input for a summary, read when the newest message appears. */
interface SummaryRequest {
  readonly chatId: string;
  readonly newestMessageId: string;
  readonly settings: AutoSummary;
  readonly prompt: string;
  readonly updateContact: UpdateSummary;
}

/**
 * Ids of chats whose summary is being written. Not part of the component's state, because a summary
 * costs money and continues after its chat has closed. A reopened chat must not start another one.
 */
const runningChatIds = new Set<string>();

/**
 * Id of the newest message at the time of the last failed summary, by chat id. Only another message
 * allows a retry. Otherwise each re-render of the chat would repeat the request.
 */
const failedMessageIds = new Map<string, string>();

const canSummarize = ({ chatId, newestMessageId }: SummaryRequest): boolean =>
  !runningChatIds.has(chatId) && failedMessageIds.get(chatId) !== newestMessageId;

/** Adds the defaults, since roles store only the settings that the user has changed. */
const getSettings = ({ autoSummary }: Contact): AutoSummary => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
});

/**
 * Resolves to whether enough messages were stored since the last summary. Reads the database, since
 * the screen may have loaded fewer messages.
 */
async function hasEnoughMessages(
  chatId: string,
  { interval, lastSummarizedAt }: AutoSummary,
): Promise<boolean> {
  const newMessages = await MessageRepository.getMessages(chatId, {
    afterTime: lastSummarizedAt ?? 0,
    limit: interval,
  });
  // Summaries leave out messages that are still in moderation, so those count later.
  return newMessages.filter((message) => !isAwaitingModeration(message)).length >= interval;
}

/** Writes a summary and stores it with the role. Rejects if the AI fails. */
async function summarize({ chatId, prompt, updateContact }: SummaryRequest): Promise<void> {
  const signal = getChatSignal(chatId);
  runningChatIds.add(chatId);
  try {
    const result = await getSummary(chatId, prompt, store.get(configAtom));
    // Drop the summary if its messages have been cleared.
    if (signal.aborted) return;
    // Read the settings again, since the user may have changed them during the request.
    const role = getContacts().find(({ id }) => id === chatId);
    if (role) updateContact('autoSummary', { ...getSettings(role), ...result }, chatId);
  } finally {
    runningChatIds.delete(chatId);
  }
}

/**
 * Writes a summary if enough messages are new. Never rejects: after a failure, the chat keeps its
 * old summary, and the next message starts another attempt. The user sees no error.
 */
async function summarizeIfDue(request: SummaryRequest): Promise<void> {
  const { chatId, newestMessageId, settings } = request;
  if (!canSummarize(request)) return;
  try {
    const isDue = await hasEnoughMessages(chatId, settings);
    // Check again: a call for the next message may have started a summary during the wait.
    if (isDue && canSummarize(request)) await summarize(request);
  } catch (error) {
    failedMessageIds.set(chatId, newestMessageId);
    logger.warning('[summary] Automatic summary failed', getErrorName(error));
  }
}

/** The message of an error may quote the chat, so logs contain only its name. */
const getErrorName = (error: unknown): string => (error instanceof Error ? error.name : 'unknown');

/** Updates the summary of an open chat whenever enough messages have been added. */
export function useSummary({
  chatId,
  contact,
  newestMessageId,
  updateContact,
}: SummaryOptions): void {
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const isImmersive = useAtomValue(immersiveRoleplayEnabledMapAtom)[chatId] ?? false;
  const settings = useMemo(() => contact && getSettings(contact), [contact]);
  const prompt = settings?.prompt || defaultPrompt;

  useEffect(() => {
    if (isImmersive || !settings?.enabled || !prompt || !newestMessageId) return;
    if (!shouldUseDatabase(chatId)) return;
    void summarizeIfDue({ chatId, newestMessageId, settings, prompt, updateContact });
  }, [chatId, isImmersive, settings, prompt, newestMessageId, updateContact]);
}
