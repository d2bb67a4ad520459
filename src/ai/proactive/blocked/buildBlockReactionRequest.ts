import { rejectIfAborted } from '@/core/events';
import { atomStore, momentsAtom } from '@/core/state';
import type { UserProfile } from '@/model';
import { MessageRepository } from '@/store';
import { fetchMessagesIfChatIsEmpty } from '@/store/sync';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { resolvePromptMemoryList } from '../../memories';
import { isAwaitingModeration } from '../../pipeline/delivery/isAwaitingModeration';
import { getChatPrompt } from '../../prompt/chat/getChatPrompt';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import { buildSystemInstruction } from '../../prompt/systemInstruction';
import type { BlockedMessageType, BlockedRoleWithMessageCount } from './blockedFlow';
import { describeBlockSituation } from './blockedScenarioPrompt';

const MAX_HISTORY_MESSAGES = 50;

export interface BlockReactionContext {
  profile: UserProfile;
  /** Additional instructions from the remote configuration. May be empty. */
  systemPromptExtra: string;
}

/** Returns the newest messages of the chat, formatted for the model. Rejects if the database fails. */
async function readChatHistoryForPrompt(
  contact: BlockedRoleWithMessageCount,
  profileId: string,
): Promise<AiRequestMessage[]> {
  // `fetchMessagesIfChatIsEmpty` never rejects. If it fails, the prompt contains no chat history.
  await fetchMessagesIfChatIsEmpty(contact.id);
  const stored = await MessageRepository.getMessages(contact.id, { limit: MAX_HISTORY_MESSAGES });
  const approved = stored.filter((message) => !isAwaitingModeration(message));
  const history = transformMessagesForAI(approved, getFrequencySettings(contact), {
    profileUserId: profileId,
    contactUserId: contact.id,
  });
  return history.map(({ role, content }) => ({ role, content }));
}

/**
 * Builds the request for a message that a role writes after the user has blocked or unblocked it.
 * Rejects if the signal is aborted or the chat cannot be read.
 */
export async function buildBlockReactionRequest(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
  { profile, systemPromptExtra }: BlockReactionContext,
  signal: AbortSignal,
): Promise<AiRequestMessage[]> {
  const history = await rejectIfAborted(signal, readChatHistoryForPrompt(contact, profile.id));
  const memoryList = await rejectIfAborted(signal, resolvePromptMemoryList(contact));
  const prompt = getChatPrompt({
    contact: memoryList ? { ...contact, memoryList } : contact,
    moments: atomStore.get(momentsAtom),
    profile,
    includeMoments: true,
  });
  return [
    { role: 'system', content: prompt },
    ...(systemPromptExtra ? [{ role: 'system' as const, content: systemPromptExtra }] : []),
    ...history,
    { role: 'system', content: describeBlockSituation(contact, type) },
    // Like all requests for a reply, this request ends with a message in the user's name that asks
    // the role to write.
    { role: 'user', content: buildSystemInstruction(contact) },
  ];
}
