import type { Contact, LocalMessage, UserProfile } from '@/model';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { getFrequencySettings } from '../frequency';
import { buildPromptHistoryMessages } from '../history/promptHistory';
import { transformMessagesForAI } from '../history/transformMessagesForAI';
import { buildSystemInstruction } from '../systemInstruction';
import { getChatPrompt, type ChatPromptOptions } from './getChatPrompt';

interface ChatCompletionInput extends Omit<
  ChatPromptOptions,
  'contact' | 'profile' | 'includeMoments' | 'currentTapSuffix'
> {
  /** The messages to include, oldest first. */
  messages: readonly LocalMessage[];
  contact: Contact;
  profile: UserProfile;
  /** The description of an event to which the role reacts in this reply. */
  extraContext?: string;
}

export interface ChatCompletionRequest {
  systemPrompt: string;
  processedMessages: LocalMessage[];
  /** All messages of the request, including the system prompt. */
  messages: AiRequestMessage[];
}

/** Builds the request for a reply in a 1:1 chat. */
export function buildChatCompletionRequest({
  messages,
  extraContext,
  ...options
}: ChatCompletionInput): ChatCompletionRequest {
  const { contact, profile, currencyCode, isAsyncTurn = false } = options;
  const processedMessages = transformMessagesForAI(messages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
    currencyCode,
  });
  const systemPrompt = getChatPrompt({
    ...options,
    includeMoments: isAsyncTurn,
    currentTapSuffix: isAsyncTurn ? contact.tapSuffix : undefined,
  });
  return {
    systemPrompt,
    processedMessages,
    messages: [
      { role: 'system', content: systemPrompt },
      ...(extraContext ? [{ role: 'system' as const, content: extraContext }] : []),
      ...buildPromptHistoryMessages(processedMessages),
      { role: 'user', content: buildSystemInstruction(contact) },
    ],
  };
}
