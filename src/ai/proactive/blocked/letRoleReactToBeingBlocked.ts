import { getChatSignal, rejectIfAborted } from '@/core/events';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type UserProfile } from '@/model';
import { getAiJson } from '../../jobs/completionJob';
import { markUserBlockedByRole } from '../../pipeline/blocking/blockedState';
import { addMessageIds, type ActionWithMessageId } from '../../pipeline/delivery/replyMessageIds';
import { updateRoleStatusAndSendAnalytics } from '../../pipeline/effects/replyEffects';
import { addStickerImages } from '../../pipeline/stickers/replyStickers';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import { aiFixJson } from '../../reply/aiFixJson';
import { applySettingsToReply } from '../../reply/applySettingsToReply';
import { parseModelReply } from '../../reply/parseModelReply';
import type { RoleAction } from '../../reply/replyAction';
import { storeProactiveMessages } from '../storeProactiveMessages';
import { BlockedMessageType, type RoleBlockedByUser } from './blockedFlow';
import { buildReactionToBeingBlockedRequest } from './buildReactionToBeingBlockedRequest';

export interface ReactionToBeingBlockedOptions {
  profile: UserProfile;
  systemPromptExtra: string;
  refetchAssets: () => unknown;
}

async function parseRoleActions(
  reply: string,
  { name }: RoleBlockedByUser,
): Promise<RoleAction[] | undefined> {
  const repair = () => aiFixJson(reply, atomStore.get(configAtom));
  const parsed = await parseModelReply(reply, { name, repair });
  return parsed?.messages;
}

/**
 * Whether the role should still write the message. False if the role was deleted, or if the message
 * is about being blocked and the user has unblocked the role. The official assistant never reacts.
 */
function isMessageStillNeeded({ id }: RoleBlockedByUser, type: BlockedMessageType): boolean {
  if (id === OFFICIAL_ASSISTANT_ID) return false;
  const contact = getContacts().find((current) => current.id === id);
  if (!contact) return false;
  return type !== BlockedMessageType.AWARE || contact.blockedByUser === true;
}

/**
 * Prepares the actions that the model has written for the chat. Unlike the actions of replies, they
 * do not count towards the role's daily limits.
 */
async function prepareRoleActionsForChat(
  writtenActions: RoleAction[],
  contact: RoleBlockedByUser,
  profileId: string,
): Promise<ActionWithMessageId[]> {
  const actions = await addStickerImages(writtenActions);
  return addMessageIds(applySettingsToReply(actions, contact, profileId));
}

/**
 * Asks the model what the role writes. Resolves to undefined if the reply is unreadable. Rejects if
 * the request fails or the signal is aborted.
 */
async function requestRoleActions(
  contact: RoleBlockedByUser,
  type: BlockedMessageType,
  { profile, systemPromptExtra, refetchAssets }: ReactionToBeingBlockedOptions,
  signal: AbortSignal,
): Promise<RoleAction[] | undefined> {
  const request = await buildReactionToBeingBlockedRequest(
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
  contact: RoleBlockedByUser,
  { profile }: ReactionToBeingBlockedOptions,
  signal: AbortSignal,
): Promise<void> {
  if (writtenActions.some((action) => action.type === 'ban')) {
    void markUserBlockedByRole(contact.id);
    return;
  }
  const actions = await rejectIfAborted(
    signal,
    prepareRoleActionsForChat(writtenActions, contact, profile.id),
  );
  updateRoleStatusAndSendAnalytics(actions, contact, { isProactive: true });
  const messages = actions
    .filter((action) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(action.type))
    .map((action) => ({ id: action.messageId, content: JSON.stringify(action) }));
  await storeProactiveMessages(contact, messages, profile.id, signal);
}

/**
 * Requests a role's message about being blocked or unblocked, and stores it in the chat. Never
 * rejects. Resolves to "notNeeded" if there is no longer a reason for the message, for example
 * because the role was deleted.
 */
export async function letRoleReactToBeingBlocked(
  contact: RoleBlockedByUser,
  type: BlockedMessageType,
  options: ReactionToBeingBlockedOptions,
): Promise<'attempted' | 'notNeeded'> {
  if (!isMessageStillNeeded(contact, type)) return 'notNeeded';
  const signal = getChatSignal(contact.id);
  try {
    const actions = await requestRoleActions(contact, type, options, signal);
    // Drop the message only if the role was deleted, not if the user has unblocked the role in the
    // meantime.
    const isRoleDeleted = !getContacts().some(({ id }) => id === contact.id);
    if (actions && !isRoleDeleted)
      await letRoleBlockUserOrSendMessages(actions, contact, options, signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to send blocked message:', error);
  }
  return 'attempted';
}
