import type { Contact } from '@/model';
import { injectRedPacketAction } from '../../red-packets';
import { applySettingsToReply } from '../../reply/applySettingsToReply';
import type { ReplyAction } from '../../reply/replyAction';
import { addMessageIds, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { processAndCountActions } from '../limits/processAndCountActions';
import { addStickerImages } from '../stickers/replyStickers';
import type { ReplyContext } from './replyContext';

/**
 * Removes the actions that the role may not perform, and adds data that the model cannot know, such
 * as the images of stickers. Applies the settings in `promptedContact`, because the prompt has told
 * the model about these settings. Call this only if the role does not block the user with this
 * reply. Rejects if the reply was cancelled.
 */
export async function prepareReplyActions(
  context: ReplyContext,
  promptedContact: Contact,
  writtenActions: readonly ReplyAction[],
  jobId: string | undefined,
): Promise<ActionWithMessageId[]> {
  const { run, input } = context;
  // The remaining "ban" actions were too mild to block the user, so ignore them. The other actions
  // count towards the daily limits now, even if the reply is cancelled during the next steps.
  const writtenWithoutBans = writtenActions.filter(({ type }) => type !== 'ban');
  const allowed = processAndCountActions(writtenWithoutBans, promptedContact);
  const actionsWithImages = await run.rejectIfCancelled(addStickerImages(allowed));
  const completed = applySettingsToReply(actionsWithImages, promptedContact, input.profile.id);
  const actions = await addCampaignRedPacket(context, promptedContact, completed);
  return addMessageIds(actions, jobId);
}

/**
 * Adds a red packet (a gift of money) to the reply if a campaign offers one. Call this after all
 * other requests for the reply, since the red packet counts towards the daily limit even if the
 * reply is dropped. Rejects if the reply was cancelled before the server has issued a red packet.
 */
async function addCampaignRedPacket(
  { run, options }: ReplyContext,
  { id, name }: Contact,
  actions: ReplyAction[],
): Promise<ReplyAction[]> {
  const { actions: completed } = await injectRedPacketAction(
    actions,
    options.redPacketActivityId,
    id,
    name || '联系人',
    'random',
    options.idempotencyKey,
  );
  // An issued red packet belongs to the user, so deliver it even if the rest of the reply was
  // cancelled. After a sign-out, nothing can be delivered.
  const hasRedPacket = completed.at(-1)?.type === 'red_packet';
  const mustDeliver = hasRedPacket && !run.isHandedOver;
  if (!mustDeliver) run.throwIfCancelled();
  return completed;
}
