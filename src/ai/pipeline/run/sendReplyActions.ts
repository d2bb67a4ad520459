import type { LocalMessage } from '@/model';
import type { RoleAction } from '../../reply/replyAction';
import { assignIdsToReplyMessages } from '../delivery/replyMessageIds';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { createReplyMessages } from './createReplyMessages';
import { deliverReply } from './deliverReply';
import type { ReplyContext } from './replyContext';
import { countReply, getNextReplyNumber } from './replyCount';

/**
 * Sends the role's messages, and updates its status if the reply changes it. Resolves to the
 * messages. Rejects if the reply was cancelled. `jobId` is the job that has written the reply.
 */
export async function sendReplyActions(
  context: ReplyContext,
  writtenActions: readonly RoleAction[],
  jobId: string | undefined,
): Promise<LocalMessage[]> {
  const { contact, isStoryMode, question, recentMessages } = context;
  const actions = assignIdsToReplyMessages(writtenActions, jobId);
  const voiceGuide = isStoryMode
    ? undefined
    : getVoiceGuideInfo(actions, getNextReplyNumber(contact.id));
  const replyToUserMessageId = question.isCancelledByRecall ? question.id : undefined;
  const messages = createReplyMessages(contact, actions, recentMessages, voiceGuide).map(
    (message) => ({ ...message, replyToUserMessageId }),
  );
  // If the reply only changes the role's status, skip `deliverReply`, which may delete earlier
  // replies.
  if (messages.length > 0) await deliverReply(context, messages);
  countReply(contact.id);
  updateRoleStatusAndSendAnalytics(actions, contact);
  return messages;
}
