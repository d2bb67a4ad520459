import type { Contact } from '@/model';
import { injectRedPacketAction } from '../../red-packets';
import { applyVoiceAndNudgeSettingsToReply } from '../../reply/applyVoiceAndNudgeSettingsToReply';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { processAndCountActions } from '../limits/processAndCountActions';
import { addStickerImages } from '../stickers/replyStickers';
import type { ReplyContext } from './replyContext';

/**
 * Prepares the actions of a reply for the chat: removes those actions that the role may not
 * perform, and adds data such as the images of stickers. `promptedContact` contains the settings
 * that the prompt has described.
 *
 * Rejects if the reply was cancelled, unless it contains a red packet (a gift of money). In that
 * case, `deliverReply` delivers only the red packet.
 */
export async function filterReplyAndAddImagesAndIds(
  context: ReplyContext,
  promptedContact: Contact,
  writtenActions: readonly RoleAction[],
  jobId: string | undefined,
): Promise<ActionWithMessageId[]> {
  const { attempt, input } = context;
  // In a reply, a "ban" action blocks the user only if the model has rated the user's offence as
  // serious. The caller has already handled serious offences, so remove the remaining bans, which
  // have no effect.
  const writtenWithoutBans = writtenActions.filter(({ type }) => type !== 'ban');
  const allowed = processAndCountActions(writtenWithoutBans, promptedContact);
  const actionsWithImages = await attempt.rejectIfCancelled(addStickerImages(allowed));
  const completed = applyVoiceAndNudgeSettingsToReply(
    actionsWithImages,
    promptedContact,
    input.profile.id,
  );
  const actions = await addCampaignRedPacket(context, promptedContact, completed);
  return assignIdsToReplyMessages(actions, jobId);
}

/**
 * Adds a red packet (a gift of money) to the reply if a campaign offers one. Call this after all
 * steps that can drop the reply: a red packet counts towards the daily limit even if the user never
 * receives it.
 */
async function addCampaignRedPacket(
  { attempt, options }: ReplyContext,
  { id, name }: Contact,
  reply: RoleAction[],
): Promise<RoleAction[]> {
  const { redPacketActivityId: campaignId, idempotencyKey } = options;
  if (!campaignId) return reply;
  const { actions } = await injectRedPacketAction(
    reply,
    campaignId,
    id,
    name,
    'random',
    idempotencyKey,
  );
  // Deliver a red packet even if the reply was cancelled, because the money already belongs to the
  // user. But after a sign-out, or if another browser tab has taken over the chats
  // (`isHandedOver`), the chats must not be changed any more.
  const hasRedPacket = actions.length > reply.length;
  const mustDeliver = hasRedPacket && !attempt.isHandedOver;
  if (!mustDeliver) attempt.throwIfCancelled();
  return actions;
}
