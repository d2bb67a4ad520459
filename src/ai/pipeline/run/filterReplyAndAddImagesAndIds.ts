import type { Contact } from '@/model';
import { requestRedPacketFromServer } from '../../red-packets';
import { applyVoiceAndNudgeSettingsToReply } from '../../reply/applyVoiceAndNudgeSettingsToReply';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { processAndCountActions } from '../limits/processAndCountActions';
import { addStickerImages } from '../stickers/replyStickers';
import type { GenerateOptions } from '../types';
import type { ReplyContext } from './replyContext';
import type { ModelReply } from './requestReply';

/**
 * Removes the actions that the role may not perform, and completes the other actions. If the reply
 * was cancelled, rejects, unless the user must still receive a red packet (a gift of money).
 */
export async function filterReplyAndAddImagesAndIds(
  context: ReplyContext,
  writtenActions: readonly RoleAction[],
  { promptedContact, jobId }: Pick<ModelReply, 'promptedContact' | 'jobId'>,
): Promise<ActionWithMessageId[]> {
  const { attempt, profile } = context;
  // Remove `ban` actions, because the caller has already decided whether the role blocks the user.
  const writtenWithoutBans = writtenActions.filter(({ type }) => type !== 'ban');
  // The daily limits count what the role has written, even if the user never sees it, for example
  // because another reply replaces this one.
  const allowed = processAndCountActions(writtenWithoutBans, promptedContact);
  const withImages = await attempt.rejectIfCancelled(addStickerImages(allowed));
  const completed = applyVoiceAndNudgeSettingsToReply(withImages, promptedContact, profile.id);
  // Request the red packet last. The server counts each red packet towards the user's daily limit,
  // so request none for a reply that is already cancelled.
  const redPackets = await requestRedPacketOfCampaign(context.options, promptedContact);
  // An issued red packet belongs to the user, so deliver it even if the reply was cancelled. But
  // never change the chats after the session has ended (`isHandedOver`).
  const mustDeliver = redPackets.length > 0 && !attempt.isHandedOver;
  if (!mustDeliver) attempt.throwIfCancelled();
  return assignIdsToReplyMessages([...completed, ...redPackets], jobId);
}

/**
 * Requests the red packet (a gift of money) that comes with this reply during a campaign. Resolves
 * to an empty list if there is no campaign, or if the server issues no red packet. Never rejects.
 */
async function requestRedPacketOfCampaign(
  { redPacketActivityId, idempotencyKey }: GenerateOptions,
  sender: Contact,
): Promise<RoleAction[]> {
  if (!redPacketActivityId) return [];
  const outcome = await requestRedPacketFromServer({
    campaignId: redPacketActivityId,
    sender,
    redPacketKind: 'random',
    idempotencyKey,
  });
  return outcome.kind === 'issued' ? [outcome.action] : [];
}
