import { getChatSignal, rejectIfAborted } from '@/core/events';
import { logger } from '@/core/diagnostics';
import { configAtom, getContacts, momentsAtom, store } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type UserProfile } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { bringNewestPage } from '@/store/sync';
import { getAiJson, type AiMessage } from '../../jobs/completionJob';
import { resolvePromptMemoryList } from '../../memories';
import { roleBlocksUser } from '../../pipeline/blocking/blockedState';
import { isUnchecked } from '../../pipeline/delivery/isUnchecked';
import { createReplyEffects } from '../../pipeline/effects/replyEffects';
import { resolveStickers } from '../../pipeline/stickers/replyStickers';
import { getChatPrompt } from '../../prompt/chat/getChatPrompt';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import { getFrequencySettings } from '../../prompt/frequency';
import { transformMessagesForAI } from '../../prompt/history/transformMessagesForAI';
import { buildSystemInstruction } from '../../prompt/systemInstruction';
import { aiFixJson } from '../../reply/aiFixJson';
import { completeActions } from '../../reply/completeActions';
import { readReply } from '../../reply/readReply';
import type { ReplyAction } from '../../reply/replyAction';
import { storeUnaskedMessages } from '..';
import { BlockedMessageType, type BlockedContact } from './blockedFlow';
import { blockedMessageManager } from './BlockedMessageManager';
import { getClosingNote } from './blockedScenarioPrompt';

const HISTORY_LENGTH = 50;

/** What a message needs beside the role. */
export interface BlockedMessageContext {
  profile: UserProfile;
  systemPromptExtra: string;
  refetchAssets: () => unknown;
}

async function buildRequest(
  contact: BlockedContact,
  type: BlockedMessageType,
  { profile, systemPromptExtra }: BlockedMessageContext,
  signal: AbortSignal,
): Promise<AiMessage[]> {
  await rejectIfAborted(signal, bringNewestPage(contact.id));
  const stored = await rejectIfAborted(
    signal,
    MessageRepository.getMessages(contact.id, { limit: HISTORY_LENGTH }),
  );
  const checked = stored.filter((message) => !isUnchecked(message));
  const history = transformMessagesForAI(checked, getFrequencySettings(contact), {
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
    { role: 'system', content: getClosingNote(contact, type) },
    { role: 'user', content: buildSystemInstruction(contact) },
  ];
}

async function readActions(
  reply: string,
  { name }: BlockedContact,
): Promise<ReplyAction[] | undefined> {
  const repair = () => aiFixJson(reply, store.get(configAtom));
  return (await readReply(reply, { name, repair }))?.messages;
}

/** A block may have been lifted, or a role deleted, while the role was thinking. */
function isStillDue({ id }: BlockedContact, type: BlockedMessageType): boolean {
  const contact = getContacts().find((known) => known.id === id);
  const isDue = !!contact && (type !== BlockedMessageType.AWARE || !!contact.blockedByUser);
  if (!isDue) blockedMessageManager.cancelFlow(id);
  return isDue;
}

async function write(
  contact: BlockedContact,
  type: BlockedMessageType,
  context: BlockedMessageContext,
  signal: AbortSignal,
): Promise<void> {
  const request = await buildRequest(contact, type, context, signal);
  const reply = await rejectIfAborted(
    signal,
    getAiJson(request, store.get(configAtom), 'background'),
  );
  context.refetchAssets();
  const written = await rejectIfAborted(signal, readActions(reply, contact));
  if (!written || !getContacts().some(({ id }) => id === contact.id)) return;
  if (written.some((action) => action.type === 'ban')) {
    void roleBlocksUser(contact.id);
    return;
  }

  const { profile } = context;
  const pictured = await rejectIfAborted(signal, resolveStickers(written));
  const actions = completeActions(pictured, contact, profile.id).map((action) => ({
    ...action,
    messageId: createId(),
  }));
  createReplyEffects('').handleMessageActions(actions, contact);
  await storeUnaskedMessages(
    contact,
    actions
      .filter((action) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
      .map((action) => ({ id: action.messageId, content: JSON.stringify(action) })),
    profile.id,
    signal,
  );
}

/** Has a role write about being blocked, or no longer being so. The user never reads of a failure. */
export async function writeBlockedMessage(
  contact: BlockedContact,
  type: BlockedMessageType,
  context: BlockedMessageContext,
): Promise<void> {
  if (contact.id === OFFICIAL_ASSISTANT_ID || !isStillDue(contact, type)) return;
  const signal = getChatSignal(contact.id);
  try {
    await write(contact, type, context, signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to send blocked message:', error);
  }
}
