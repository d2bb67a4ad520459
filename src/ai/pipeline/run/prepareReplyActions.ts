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
 * the model about these settings. Rejects if the reply was cancelled.
 */
export async function prepareReplyActions(
  context: ReplyContext,
  promptedContact: Contact,
  writtenActions: readonly ReplyAction[],
  jobId: string | undefined,
): Promise<ActionWithMessageId[]> {
  const { run, input } = context;
  const allowed = processAndCountActions(
    writtenActions.filter(({ type }) => type !== 'ban'),
    promptedContact,
  );
  const actionsWithImages = await run.rejectIfCancelled(addStickerImages(allowed));
  const completed = applySettingsToReply(actionsWithImages, promptedContact, input.profile.id);
  const actions = await addCampaignRedPacket(context, promptedContact, completed);
  return addMessageIds(actions, jobId);
}

/**
 * Adds a red packet (a gift of money) to the reply if a campaign offers one. Call this after all
 * other requests for the reply, since the red packet counts towards the daily limit even if the
 * reply is dropped.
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
  // A red packet (a gift of money) belongs to the user, so deliver it even if the rest of the reply
  // was cancelled. After a sign-out, nothing can be delivered.
  const hasRedPacket = completed.length > actions.length;
  const mustDeliver = hasRedPacket && !run.isHandedOver;
  if (!mustDeliver) run.throwIfCancelled();
  return completed;
}
