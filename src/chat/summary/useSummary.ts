import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { isAwaitingModeration } from '@/ai';
import { getChatSignal } from '@/core/events';
import { getSummaryPrompt } from '@/core/remote-config';
import {
  configAtom,
  getContacts,
  immersiveRoleplayEnabledMapAtom,
  store,
  useAtomValue,
} from '@/core/state';
import type { AutoSummary, Contact, LocalMessage } from '@/model';
import { defaultMemoryEnhanceSetting } from '@/roles/contacts';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getSummary } from './getSummary';

type UpdateSummary = (field: 'autoSummary', value: AutoSummary, contactId?: string) => void;

interface SummaryOptions {
  chatId: string;
  contact?: Contact;
  /** The messages on the screen. Empty while newer messages remain to be loaded. */
  messages: readonly LocalMessage[];
  updateContact: UpdateSummary;
}

/** What a summary is made from, read when the newest message appears. */
interface SummaryRequest {
  readonly chatId: string;
  readonly newestMessageId: string;
  readonly settings: AutoSummary;
  readonly prompt: string;
  readonly updateContact: UpdateSummary;
}

/**
 * Ids of chats whose summary is being made. Each summary costs money and continues after its chat
 * has closed, so a reopened chat must not start another one.
 */
const runningChatIds = new Set<string>();

/**
 * The newest message at the time of a failed summary, by chat id. The next message allows a retry.
 */
const failedMessageIds = new Map<string, string>();

/** Adds the defaults, since roles store only the settings that the user has changed. */
const getSettings = ({ autoSummary }: Contact): AutoSummary => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
});

/** Whether enough messages have been stored since the last summary. The screen may show fewer. */
async function hasEnoughMessages(chatId: string, { interval, lastSummarizedAt }: AutoSummary) {
  const newMessages = await MessageRepository.getMessages(chatId, {
    afterTime: lastSummarizedAt ?? 0,
    limit: interval,
  });
  // Summaries leave out messages that are still in moderation, so those count later.
  return newMessages.filter((message) => !isAwaitingModeration(message)).length >= interval;
}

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

/** Never rejects. After a failure the chat keeps its old summary. */
async function summarizeIfDue(request: SummaryRequest): Promise<void> {
  const { chatId, newestMessageId, settings } = request;
  const canStart = () =>
    !runningChatIds.has(chatId) && failedMessageIds.get(chatId) !== newestMessageId;
  if (!canStart()) return;
  try {
    const isDue = await hasEnoughMessages(chatId, settings);
    // A call for the next message may have started a summary during the wait.
    if (isDue && canStart()) await summarize(request);
  } catch {
    failedMessageIds.set(chatId, newestMessageId);
  }
}

/** Updates the summary of an open chat whenever enough messages have been added. */
export function useSummary({ chatId, contact, messages, updateContact }: SummaryOptions): void {
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const isImmersive = useAtomValue(immersiveRoleplayEnabledMapAtom)[chatId] ?? false;
  const settings = useMemo(() => contact && getSettings(contact), [contact]);
  const prompt = settings?.prompt || defaultPrompt;
  const newestMessageId = messages.at(-1)?.id;

  useEffect(() => {
    if (isImmersive || !settings?.enabled || !prompt || !newestMessageId) return;
    if (!shouldUseDatabase(chatId)) return;
    void summarizeIfDue({ chatId, newestMessageId, settings, prompt, updateContact });
  }, [chatId, isImmersive, settings, prompt, newestMessageId, updateContact]);
}
