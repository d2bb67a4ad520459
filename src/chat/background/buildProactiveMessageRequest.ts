import {
  buildSystemInstruction,
  getFrequencySettings,
  getSegmentedHistoryWindowLength,
  isAwaitingModeration,
  transformMessagesForAI,
  type AiRequestMessage,
} from '@/ai';
import { resolvePromptMemoryList } from '@/ai/memories';
import { rejectIfAborted } from '@/core/events';
import { getTodayBackgroundCount } from '@/core/state';
import type { Contact, LocalMessage, UserProfile } from '@/model';
import { defaultMemoryEnhanceSetting } from '@/roles/contacts';
import { MessageRepository } from '@/store';
import { fetchMessagesIfChatIsEmpty } from '@/store/sync';
import { buildBackgroundHistoryContext } from './buildBackgroundHistoryContext';
import { getBackgroundPrompt } from './getBackgroundPrompt';

export interface ProactiveMessageRequestContext {
  profile: UserProfile;
  /** Additional instructions from the server, which are inserted near the end of the prompt. */
  backgroundPromptExtra: string;
}

/** Reads the newest messages of a chat, and converts them for the prompt. */
async function readHistoryForPrompt(
  contact: Contact,
  profile: UserProfile,
  signal: AbortSignal,
): Promise<LocalMessage[]> {
  await rejectIfAborted(signal, fetchMessagesIfChatIsEmpty(contact.id));
  const total = await rejectIfAborted(signal, MessageRepository.getCount(contact.id));
  // Users can only choose 1 or more, so 0 means that the role has no setting.
  const memoryCount = contact.memoryCount || defaultMemoryEnhanceSetting.memoryCount;
  // The limit is 0 if the chat is empty.
  const limit = getSegmentedHistoryWindowLength(total, memoryCount);
  const messages =
    limit > 0
      ? await rejectIfAborted(signal, MessageRepository.getMessages(contact.id, { limit }))
      : [];
  const moderatedMessages = messages.filter((message) => !isAwaitingModeration(message));
  return transformMessagesForAI(moderatedMessages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
}

/**
 * Builds the AI request for a message that a role sends on its own. Rejects as soon as possible
 * after the signal is aborted.
 */
export async function buildProactiveMessageRequest(
  contact: Contact,
  { profile, backgroundPromptExtra }: ProactiveMessageRequestContext,
  signal: AbortSignal,
): Promise<AiRequestMessage[]> {
  const history = await readHistoryForPrompt(contact, profile, signal);
  const memoryList = await rejectIfAborted(signal, resolvePromptMemoryList(contact));
  const { systemPrompt, supplementalContext } = getBackgroundPrompt({
    contact: memoryList ? { ...contact, memoryList } : contact,
    profile,
  });
  const historyContext = buildBackgroundHistoryContext(
    history,
    contact.name,
    supplementalContext,
    getTodayBackgroundCount(),
  );
  // As in all prompts, the system instruction is a message with the role "user".
  const userMessages = [
    historyContext,
    backgroundPromptExtra,
    buildSystemInstruction(contact),
  ].filter(Boolean);
  return [
    { role: 'system', content: systemPrompt },
    ...userMessages.map((content): AiRequestMessage => ({ role: 'user', content })),
  ];
}
