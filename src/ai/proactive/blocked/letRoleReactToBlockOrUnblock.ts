import { getChatSignal, rejectIfAborted } from '@/core/events';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type UserProfile } from '@/model';
import { getAiJson } from '../../jobs/completionJob';
import { markUserBlockedByRole } from '../../pipeline/blocking/blockedState';
import {
  assignIdsToReplyMessages,
  type ActionWithMessageId,
} from '../../pipeline/delivery/replyMessageIds';
import { updateRoleStatusAndSendAnalytics } from '../../pipeline/effects/replyEffects';
import { addStickerImages } from '../../pipeline/stickers/replyStickers';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import { aiFixJson } from '../../reply/aiFixJson';
import { applyVoiceAndNudgeSettingsToReply } from '../../reply/applyVoiceAndNudgeSettingsToReply';
import { parseModelReply } from '../../reply/parseModelReply';
import type { RoleAction } from '../../reply/replyAction';
import { storeProactiveMessages } from '../storeProactiveMessages';
import { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
import { buildReactionToBlockRequest } from './buildReactionToBlockRequest';

export interface ReactionToBlockOptions {
  profile: UserProfile;
  systemPromptExtra: string;
  refetchAssets: () => unknown;
}

async function parseRoleActions(
  reply: string,
  { name }: BlockedRoleWithMessageCount,
): Promise<RoleAction[] | undefined> {
  const repair = () => aiFixJson(reply, atomStore.get(configAtom));
  const parsed = await parseModelReply(reply, { name, repair });
  return parsed?.messages;
}

/** Returns the role's current record, or undefined if the role was deleted. */
const findCurrentRole = ({ id }: BlockedRoleWithMessageCount): Contact | undefined =>
  getContacts().find((contact) => contact.id === id);

/**
 * Whether the role should still react to being blocked or unblocked by the user. If the user has
 * unblocked the role in the meantime, a message about the block is no longer needed.
 */
function shouldRequestReaction(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
): boolean {
  const role = findCurrentRole(contact);
  if (!role || role.id === OFFICIAL_ASSISTANT_ID) return false;
  return type !== BlockedMessageType.AWARE || role.blockedByUser === true;
}

/**
 * Prepares the actions that the model has written for the chat. Unlike the actions of replies, they
 * do not count towards the role's daily limits.
 */
async function addStickerImagesAndMessageIds(
  writtenActions: RoleAction[],
  contact: BlockedRoleWithMessageCount,
  profileId: string,
): Promise<ActionWithMessageId[]> {
  const actions = await addStickerImages(writtenActions);
  return assignIdsToReplyMessages(applyVoiceAndNudgeSettingsToReply(actions, contact, profileId));
}

/**
 * Asks the model what the role writes. Resolves to undefined if the reply is unreadable. Rejects if
 * the request fails or the signal is aborted.
 */
async function requestRoleActions(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
  { profile, systemPromptExtra, refetchAssets }: ReactionToBlockOptions,
  signal: AbortSignal,
): Promise<RoleAction[] | undefined> {
  const request = await buildReactionToBlockRequest(
    contact,
    type,
    profile,
    systemPromptExtra,
    signal,
  );
  const reply = await rejectIfAborted(
    signal,
    getAiJson(request, atomStore.get(configAtom), 'background'),
  );
  refetchAssets();
  return rejectIfAborted(signal, parseRoleActions(reply, contact));
}

/** Applies what the role has written: blocks the user, or stores the role's messages. */
async function letRoleBlockUserOrSendMessages(
  writtenActions: RoleAction[],
  contact: BlockedRoleWithMessageCount,
  { profile }: ReactionToBlockOptions,
  signal: AbortSignal,
): Promise<void> {
  if (writtenActions.some((action) => action.type === 'ban')) {
    void markUserBlockedByRole(contact.id);
    return;
  }
  const actions = await rejectIfAborted(
    signal,
    addStickerImagesAndMessageIds(writtenActions, contact, profile.id),
  );
  updateRoleStatusAndSendAnalytics(actions, contact, { isProactive: true });
  const messages = actions
    .filter((action) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
    .map((action) => ({ id: action.messageId, content: JSON.stringify(action) }));
  await storeProactiveMessages(contact, messages, profile.id, signal);
}

type ReactionToBlockOutcome =
  /**
   * The role has reacted, or the request has failed. Failures are only logged, because the user does
   * not wait for the message.
   */
  | 'attempted'
  /**
   * There is no longer a reason for the message, for example because the role was deleted. So the
   * caller also cancels the role's further messages about being blocked.
   */
  | 'notNeeded';

/**
 * Requests a role's message about being blocked or unblocked, and stores it in the chat. Instead of
 * writing, the role may also block the user. Never rejects.
 */
export async function letRoleReactToBlockOrUnblock(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
  options: ReactionToBlockOptions,
): Promise<ReactionToBlockOutcome> {
  if (!shouldRequestReaction(contact, type)) return 'notNeeded';
  const signal = getChatSignal(contact.id);
  try {
    const actions = await requestRoleActions(contact, type, options, signal);
    // Drop the response only if the role was deleted during the request. If the user has unblocked
    // the role in the meantime, the response is still used.
    const isRoleDeleted = findCurrentRole(contact) === undefined;
    if (actions && !isRoleDeleted) {
      await letRoleBlockUserOrSendMessages(actions, contact, options, signal);
    }
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to send blocked message:', error);
  }
  return 'attempted';
}
