import { useEffect } from 'react';
import { immersiveRoleplayEnabledMapAtom, useAtomValue } from '@/core/state';
import type { AutoSummary, Contact } from '@/model';
import { shouldUseDatabase } from '@/store';
import { addDefaultSummarySettings, summarizeChatIfDue } from './summarizeChatIfDue';
import { useDefaultSummaryPrompt } from './useDefaultSummaryPrompt';

interface ChatSummaryOptions {
  chatId: string;
  /** The role of the chat. Undefined until it is loaded. */
  contact?: Contact;
  /**
   * Id of the newest message. Undefined if the chat is empty or its newest messages are not loaded.
   * Without this id, the summary is not updated.
   */
  newestMessageId?: string;
  updateContact: (field: 'autoSummary', value: AutoSummary) => void;
}

/** Updates the summary of an open chat each time there are enough new messages. */
export function useSummary({
  chatId,
  contact,
  newestMessageId,
  updateContact,
}: ChatSummaryOptions): void {
  const defaultPrompt = useDefaultSummaryPrompt();
  const isImmersive = useAtomValue(immersiveRoleplayEnabledMapAtom)[chatId] ?? false;
  const settings = addDefaultSummarySettings(contact?.autoSummary);
  const isEnabled = contact !== undefined && settings.enabled && !isImmersive;
  const prompt = settings.prompt || defaultPrompt;
  const { interval, lastSummarizedAt } = settings;

  useEffect(() => {
    if (!isEnabled || !prompt || !newestMessageId || !shouldUseDatabase(chatId)) return;
    // `summarizeChatIfDue` does nothing while a summary of this chat is being written.
    void summarizeChatIfDue({
      chatId,
      newestMessageId,
      interval,
      lastSummarizedAt,
      prompt,
      storeSettings: (newSettings) => updateContact('autoSummary', newSettings),
    });
  }, [chatId, isEnabled, interval, lastSummarizedAt, prompt, newestMessageId, updateContact]);
}
