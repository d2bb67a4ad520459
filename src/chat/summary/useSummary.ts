import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { isUnchecked } from '@/ai';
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

interface SummaryInput {
  chatId: string;
  contact?: Contact;
  /** What the chat shows; empty while newer messages remain to be loaded. */
  messages: readonly LocalMessage[];
  updateContact: (field: 'autoSummary', value: AutoSummary, contactId?: string) => void;
}

/** Summaries go on when their chat is closed, and each costs. */
const running = new Set<string>();
/** The newest message of each chat whose summary failed. Another one has to come before the next try. */
const failedAt = new Map<string, string>();

/** Roles say nothing of what nobody has changed. */
const getSettings = ({ autoSummary }: Contact): AutoSummary => ({
  ...defaultMemoryEnhanceSetting.autoSummary,
  ...autoSummary,
});

/** An open chat holds only its newest messages, so that the store is asked. */
async function isDue(chatId: string, { interval, lastSummarizedAt }: AutoSummary) {
  const afterTime = lastSummarizedAt ?? 0;
  const newer = await MessageRepository.getMessages(chatId, { afterTime, limit: interval });
  // A text that is still being checked is not summed up, and counts later.
  return newer.filter((message) => !isUnchecked(message)).length >= interval;
}

async function summarize(
  chatId: string,
  prompt: string,
  updateContact: SummaryInput['updateContact'],
): Promise<void> {
  const signal = getChatSignal(chatId);
  running.add(chatId);
  try {
    const result = await getSummary(chatId, prompt, store.get(configAtom));
    // The user may have changed the other settings meanwhile.
    const role = getContacts().find(({ id }) => id === chatId);
    // A summary tells of the messages that it was made from, also after they were cleared.
    if (signal.aborted || !role) return;
    updateContact('autoSummary', { ...getSettings(role), ...result }, chatId);
  } finally {
    running.delete(chatId);
  }
}

async function summarizeWhenDue(
  chatId: string,
  newestId: string,
  autoSummary: AutoSummary,
  prompt: string,
  updateContact: SummaryInput['updateContact'],
): Promise<void> {
  const isWanted = () => !running.has(chatId) && failedAt.get(chatId) !== newestId;
  try {
    if (!isWanted() || !(await isDue(chatId, autoSummary)) || !isWanted()) return;
    await summarize(chatId, prompt, updateContact);
  } catch {
    // Nobody has asked for it, and the chat goes on without a new summary.
    failedAt.set(chatId, newestId);
  }
}

/** Keeps the summary of an open chat up to date. */
export function useSummary({ chatId, contact, messages, updateContact }: SummaryInput): void {
  const { data: defaultPrompt } = useQuery({
    queryKey: ['summaryPrompt'],
    queryFn: getSummaryPrompt,
    staleTime: Infinity,
    gcTime: Infinity,
  });
  const isImmersive = useAtomValue(immersiveRoleplayEnabledMapAtom)[chatId] ?? false;
  const autoSummary = useMemo(() => contact && getSettings(contact), [contact]);
  const prompt = autoSummary?.prompt || defaultPrompt;
  const newestId = messages.at(-1)?.id;

  useEffect(() => {
    if (isImmersive || !autoSummary?.enabled || !prompt || !newestId) return;
    if (!shouldUseDatabase(chatId)) return;
    void summarizeWhenDue(chatId, newestId, autoSummary, prompt, updateContact);
  }, [chatId, isImmersive, autoSummary, prompt, newestId, updateContact]);
}
