import type { Contact } from '@/model';
import { requestRedPacketFromServer } from '../../red-packets';
import type { RoleAction } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { markUserBlockedByRoleAndShowToast } from '../blocking/blockDecisions';
import { getMomentEventKey, markEventsProcessed } from '../moments/pendingMomentEvents';
import type { ReplyOutcome } from '../types';
import { applyThoughtsAndReflection } from './applyThoughtsAndReflection';
import { parseOrRepairReply } from './parseOrRepairReply';
import { prepareReplyActions } from './prepareReplyActions';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY_ERROR_TEXT } from './replyFailure';
import type { ReplyPromptOptions } from './replyPrompt';
import type { ModelReply } from './requestReply';
import { sendReplyActions } from './sendReplyActions';

/**
 * Adds the messages of a reply to the chat, and applies the other actions that the model has
 * written. Rejects if the reply was cancelled or is unusable.
 */
export async function addReplyToChat(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  { text, jobId, promptedContact }: ModelReply,
): Promise<ReplyOutcome> {
  const { attempt, contact, profile } = context;
  const reply = await attempt.rejectIfCancelled(parseOrRepairReply(text, promptOptions, context));
  if (shouldExecuteBan(reply.messages)) {
    markUserBlockedByRoleAndShowToast(contact.id);
    return { kind: 'blockedUser' };
  }

  const writtenActions = reply.messages.filter(({ type }) => type !== 'ban');
  const ownActions = await attempt.rejectIfCancelled(
    prepareReplyActions(writtenActions, promptedContact, profile.id),
  );
  // Request the red packet last. The server counts each red packet towards the user's daily limit,
  // so request none for a reply that is already cancelled.
  const redPackets = await requestRedPacketOfCampaign(context, promptedContact);
  // A red packet belongs to the user. So if the reply was cancelled during the request, continue:
  // `sendReplyActions` then delivers only the red packet.
  const hasSessionEnded = attempt.cancelReason === 'sessionEnded';
  if (redPackets.length === 0 || hasSessionEnded) attempt.throwIfCancelled();

  const actions = [...ownActions, ...redPackets];
  // The user has paid for the reply, so show an error instead of nothing.
  if (actions.length === 0) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  const messages = await sendReplyActions(context, actions, jobId);

  // Roles never react to likes, so mention each like in only one prompt. Posts and comments stay in
  // the prompts until the role has reacted to them.
  const likes = promptOptions.pendingEvents.filter(({ type }) => type === 'moment_like');
  markEventsProcessed(
    contact.id,
    likes.map((like) => getMomentEventKey(like, profile.id)),
  );
  if (messages.length > 0) await applyThoughtsAndReflection(context, promptOptions, reply);
  return { kind: 'replied' };
}

/**
 * Requests the red packet (a gift of money) that comes with this reply during a campaign. Resolves
 * to an empty list if there is no campaign, or if the server issues no red packet. Never rejects.
 */
async function requestRedPacketOfCampaign(
  { options: { redPacketActivityId, idempotencyKey } }: ReplyContext,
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
