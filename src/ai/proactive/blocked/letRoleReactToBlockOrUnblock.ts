import { logger } from '@/core/diagnostics';
import { getChatSignal, rejectIfAborted } from '@/core/events';
import { atomStore, configAtom, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { createId } from '@/platform/ids';
import { getAiJson } from '../../jobs/completionJob';
import { markUserBlockedByRole } from '../../pipeline/blocking/blockedState';
import { updateRoleStatusAndSendAnalytics } from '../../pipeline/effects/replyEffects';
import { addStickerImages } from '../../pipeline/stickers/replyStickers';
import { SUPPORT_DISPLAY_MESSAGE_TYPES } from '../../prompt/displayedTypes';
import { aiFixJson } from '../../reply/aiFixJson';
import { applyVoiceAndNudgeSettingsToReply } from '../../reply/applyVoiceAndNudgeSettingsToReply';
import { parseModelReply } from '../../reply/parseModelReply';
import type { RoleAction } from '../../reply/replyAction';
import { storeProactiveMessages } from '../storeProactiveMessages';
import { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
import { buildBlockReactionRequest, type BlockReactionContext } from './buildBlockReactionRequest';

export interface ReactionToBlockOptions extends BlockReactionContext {
  refetchAssets: () => unknown;
}

type ReactionToBlockOutcome =
  /**
   * The role has reacted, or the request has failed. Failures are only logged, because the user is
   * not waiting for the message.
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
  if (!isReactionNeeded(contact.id, type)) return 'notNeeded';
  const signal = getChatSignal(contact.id);
  try {
    const actions = await requestReaction(contact, type, options, signal);
    // Drop the reaction if the role was deleted on another device, which does not abort `signal`. If
    // the user has only blocked or unblocked the role again, keep the reaction, which is paid for.
    if (findContactById(contact.id)) {
      await applyReaction(actions, contact, options.profile.id, signal);
    }
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to send blocked message:', error);
  }
  return 'attempted';
}

const findContactById = (roleId: string): Contact | undefined =>
  getContacts().find(({ id }) => id === roleId);

function isReactionNeeded(roleId: string, type: BlockedMessageType): boolean {
  const role = findContactById(roleId);
  if (!role || roleId === OFFICIAL_ASSISTANT_ID) return false;
  return type === BlockedMessageType.UNBLOCKED || role.blockedByUser === true;
}

/**
 * Asks the model how the role reacts to being blocked or unblocked. Resolves to an empty list if
 * the response is unreadable. Rejects if the request fails or the signal is aborted.
 */
async function requestReaction(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
  { refetchAssets, ...context }: ReactionToBlockOptions,
  signal: AbortSignal,
): Promise<RoleAction[]> {
  const request = await buildBlockReactionRequest(contact, type, context, signal);
  const config = atomStore.get(configAtom);
  const response = await rejectIfAborted(signal, getAiJson(request, config, 'background'));
  refetchAssets();
  const repair = () => aiFixJson(response, config, 'action-array');
  const reply = await rejectIfAborted(
    signal,
    parseModelReply(response, { name: contact.name, repair }),
  );
  return rejectIfAborted(signal, addStickerImages(reply?.messages ?? []));
}

/**
 * Blocks the user, or stores the role's new status and messages. Unlike in ordinary replies,
 * actions such as transfers do not count towards the role's daily limits.
 */
async function applyReaction(
  writtenActions: RoleAction[],
  contact: Contact,
  profileId: string,
  signal: AbortSignal,
): Promise<void> {
  if (writtenActions.some(({ type }) => type === 'ban')) {
    void markUserBlockedByRole(contact.id);
    return;
  }
  const actions = applyVoiceAndNudgeSettingsToReply(writtenActions, contact, profileId).map(
    (action) => ({ ...action, messageId: createId() }),
  );
  // Send the analytics events before storing the messages, so that messages that cannot be stored
  // are counted, too.
  updateRoleStatusAndSendAnalytics(actions, contact, { isProactive: true });
  const messages = actions
    .filter(({ type }) => SUPPORT_DISPLAY_MESSAGE_TYPES.has(type))
    .map((action) => ({ id: action.messageId, content: JSON.stringify(action) }));
  await storeProactiveMessages(contact, messages, profileId, signal);
}
