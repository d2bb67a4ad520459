import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { getSummaryPrompt } from '@/core/remote-config';
import { immersiveRoleplayEnabledMapAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { shouldUseDatabase } from '@/store';
import {
  getSummarySettings,
  summarizeChatIfDue,
  type UpdateAutoSummary,
} from './summarizeChatIfDue';

interface SummaryOptions {
  chatId: string;
  contact?: Contact;
  /**
   * Id of the newest message. Undefined if the chat is empty or its newest messages are not loaded.
   * The summary is not updated then.
   */
  newestMessageId?: string;
  updateContact: UpdateAutoSummary;
}

/** Updates the summary of an open chat each time there are enough new messages. */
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
  const settings = useMemo(() => contact && getSummarySettings(contact), [contact]);
  const prompt = settings?.prompt || defaultPrompt;

  useEffect(() => {
    if (isImmersive || !settings?.enabled || !prompt || !newestMessageId) return;
    if (!shouldUseDatabase(chatId)) return;
    void summarizeChatIfDue({ chatId, newestMessageId, settings, prompt, updateContact });
  }, [chatId, isImmersive, settings, prompt, newestMessageId, updateContact]);
}
