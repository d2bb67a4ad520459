import { atomStore, configAtom } from '@/core/state';
import { createId } from '@/platform/ids';
import type { CompletionJobState } from '../../jobs/completionJob';
import { runUnblockDecision } from '../blocking/blockDecisions';
import { hasPendingRecognition } from '../messageUtils';
import { decidePendingTransfers } from '../transfers/decidePendingTransfers';
import type { GenerateOptions, ReplyGenerationInput, ReplyOutcome } from '../types';
import { getActiveChatReplies } from './ChatReplyManager';
import { deliverReply } from './deliverReply';
import { handleFailedReply } from './handleFailedReply';
import { prepareReplyContext, type ReplyContext } from './replyContext';
import { replyWithModel } from './replyWithModel';

/**
 * Requests a role's reply, stores it and shows it in the chat. Never rejects.
 *
 * If the session ends before the reply is stored, the caller must keep the idempotency key, so that
 * the user does not pay twice.
 */
export async function generateReply(
  input: ReplyGenerationInput,
  options: GenerateOptions = {},
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const chat = getActiveChatReplies(contact.id);
  const mustWait = atomStore.get(configAtom).replyMode === 'wait' && !options.bypassConcurrentGuard;
  if (chat.isReplying && mustWait) return { kind: 'busy' };

  let jobState: CompletionJobState | undefined;
  const replyOptions: ReplyContext['options'] = {
    ...options,
    idempotencyKey: options.idempotencyKey ?? createId(),
    onJob(state, jobId) {
      jobState = state;
      options.onJob?.(state, jobId);
    },
  };
  return chat.run(async (attempt) => {
    try {
      const context = await prepareReplyContext(attempt, contact, input, replyOptions);
      chat.setQuestion(attempt, context.question);
      return await makePendingDecisionsThenReply(context);
    } catch (error) {
      return handleFailedReply(error, { attempt, chat, contact, options, jobState });
    }
  });
}

/**
 * Lets the role decide whether to unblock the user, or whether to accept pending transfers. Then
 * requests a reply, if the user's message still needs one.
 */
async function makePendingDecisionsThenReply(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, options, recentMessages } = context;
  // The role cannot know the content of the image or the recording yet, so do not request a reply.
  // If the user is waiting for a first reply to a message, the open chat tries again when the
  // recognition has ended.
  if (hasPendingRecognition(recentMessages)) return { kind: 'postponed' };

  if (contact.blocked) {
    const messages = await runUnblockDecision(context);
    if (messages.length > 0) await deliverReply(context, messages);
    return { kind: 'decided' };
  }
  if (options.skipTransferDecision) return replyWithModel(context);

  const transfers = await decidePendingTransfers(context);
  if (transfers.kind !== 'unanswered') return transfers;
  return replyWithModel({ ...context, recentMessages: transfers.recentMessages });
}
