import { getChatSignal, rejectIfAborted } from '@/core/events';
import { logger } from '@/core/diagnostics';
import { configAtom, getContacts, momentsAtom, store } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type UserProfile } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { fetchNewestPage } from '@/store/sync';
import { getAiJson, type AiMessage } from '../../jobs/completionJob';
import { resolvePromptMemoryList } from '../../memories';
import { markUserBlocked } from '../../pipeline/blocking/blockedState';
import { isAwaitingModeration } from '../../pipeline/delivery/isAwaitingModeration';
import { createReplyEffects } from '../../pipeline/effects/replyEffects';
import { addStickerImages } from '../../pipeline/stickers/replyStickers';
import { getChatPrompt } from '../../prompt/chat/getChatPrompt';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import { buildSystemInstruction } from '../../prompt/systemInstruction';
import { aiFixJson } from '../../reply/aiFixJson';
import { applySettings } from '../../reply/applySettings';
import { parseModelReply } from '../../reply/parseModelReply';
import type { ReplyAction } from '../../reply/replyAction';
import { storeProactiveMessages } from '..';
import { BlockedMessageType, type BlockedContact } from './blockedFlow';
import { blockedMessageManager } from './BlockedMessageManager';
import { getBlockedMessageInstruction } from './blockedScenarioPrompt';

/** The max number of chat messages in the prompt. */
const MAX_HISTORY_MESSAGES = 50;

/** The inputs of the request for a message, apart from the role. */
export interface BlockedMessageContext {
  profile: UserProfile;
  systemPromptExtra: string;
  refetchAssets: () => unknown;
}

async function buildBlockedMessageRequest(
  contact: BlockedContact,
  type: BlockedMessageType,
  { profile, systemPromptExtra }: BlockedMessageContext,
  signal: AbortSignal,
): Promise<AiMessage[]> {
  await rejectIfAborted(signal, fetchNewestPage(contact.id));
  const storedMessages = await rejectIfAborted(
    signal,
    MessageRepository.getMessages(contact.id, { limit: MAX_HISTORY_MESSAGES }),
  );
  const approvedMessages = storedMessages.filter((message) => !isAwaitingModeration(message));
  const history = transformMessagesForAI(approvedMessages, getFrequencySettings(contact), {
    profileUserId: profile.id,
    contactUserId: contact.id,
  });
  const memoryList = await rejectIfAborted(signal, resolvePromptMemoryList(contact));
  const prompt = getChatPrompt({
    contact: memoryList ? { ...contact, memoryList } : contact,
    moments: store.get(momentsAtom),
    profile,
    includeMoments: true,
  });
  return [
    { role: 'system', content: prompt },
    ...(systemPromptExtra ? [{ role: 'system' as const, content: systemPromptExtra }] : []),
    ...history.map(({ role, content }) => ({ role, content })),
    { role: 'system', content: getBlockedMessageInstruction(contact, type) },
    { role: 'user', content: buildSystemInstruction(contact) },
  ];
}

async function parseActions(
  reply: string,
  { name }: BlockedContact,
): Promise<ReplyAction[] | undefined> {
  const repair = () => aiFixJson(reply, store.get(configAtom));
  const parsed = await parseModelReply(reply, { name, repair });
  return parsed?.messages;
}

/**
 * Whether to deliver the message. The role must still exist. A message about being blocked also
 * requires that the role is still blocked.
 */
function isMessageStillNeeded({ id }: BlockedContact, type: BlockedMessageType): boolean {
  const contact = getContacts().find((current) => current.id === id);
  if (!contact) return false;
  return type !== BlockedMessageType.AWARE || contact.blockedByUser === true;
}

async function requestAndStoreMessages(
  contact: BlockedContact,
  type: BlockedMessageType,
  context: BlockedMessageContext,
  signal: AbortSignal,
): Promise<void> {
  const request = await buildBlockedMessageRequest(contact, type, context, signal);
  const reply = await rejectIfAborted(
    signal,
    getAiJson(request, store.get(configAtom), 'background'),
  );
  context.refetchAssets();
  const writtenActions = await rejectIfAborted(signal, parseActions(reply, contact));
  const isRoleDeleted = !getContacts().some(({ id }) => id === contact.id);
  if (!writtenActions || isRoleDeleted) return;
  if (writtenActions.some((action) => action.type === 'ban')) {
    void markUserBlocked(contact.id);
    return;
  }

  const { profile } = context;
  const withStickers = await rejectIfAborted(signal, addStickerImages(writtenActions));
  const actions = applySettings(withStickers, contact, profile.id).map((action) => ({
    ...action,
    messageId: createId(),
  }));
  // Pass no role id, so that the analytics events leave out the role's template and voice.
  createReplyEffects('').handleMessageActions(actions, contact);
  await storeProactiveMessages(
    contact,
    actions
      .filter((action) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
      .map((action) => ({ id: action.messageId, content: JSON.stringify(action) })),
    profile.id,
    signal,
  );
}

/**
 * Requests a role's message about being blocked or unblocked, and stores it in the chat. Logs
 * failures, and never rejects.
 */
export async function writeBlockedMessage(
  contact: BlockedContact,
  type: BlockedMessageType,
  context: BlockedMessageContext,
): Promise<void> {
  if (contact.id === OFFICIAL_ASSISTANT_ID) return;
  if (!isMessageStillNeeded(contact, type)) {
    blockedMessageManager.cancelFlow(contact.id);
    return;
  }
  const signal = getChatSignal(contact.id);
  try {
    await requestAndStoreMessages(contact, type, context, signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to send blocked message:', error);
  }
}
