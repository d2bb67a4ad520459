import { atomStore, configAtom } from '@/core/state';
import { runUnblockDecision } from '../blocking/blockDecisions';
import { hasPendingRecognition } from '../messageUtils';
import { letRoleDecidePendingTransfers } from '../transfers/letRoleDecidePendingTransfers';
import type { GenerateOptions, ReplyGenerationInput, ReplyOutcome } from '../types';
import { replyWithModel } from './replyWithModel';
import { getChatReplyManager } from './ChatReplyManager';
import { deliverReply } from './deliverReply';
import { endFailedReply } from './endFailedReply';
import { readReplyContext, type ReplyContext } from './replyContext';
import { ReplyAttempt } from './ReplyAttempt';

/**
 * Requests a role's reply in its chat, whether or not the chat is open. Stores and shows the reply,
 * or shows why the request has failed. Never rejects.
 *
 * The attempt may be interrupted:
 * - The user signs out, or another browser tab takes over the chats: returns "cancelled". The reply
 *   is requested again by the other tab, or after the next sign-in.
 * - The user clears the chat, deletes the role, recalls the message or requests another reply:
 *   returns "cancelled". The reply is dropped, except for red packets (gifts of money).
 * - The network is lost: if the caller requests the reply again when the network returns
 *   (`isRetriedWhenOnline`), returns "offline" and shows no error. If not, shows an error and
 *   returns "failed".
 */
export async function generateReply(
  input: ReplyGenerationInput,
  options: GenerateOptions = {},
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const chat = getChatReplyManager(contact.id);
  const mustWait = atomStore.get(configAtom).replyMode === 'wait' && !options.bypassConcurrentGuard;
  if (chat.isReplying && mustWait) return { kind: 'busy' };

  const attempt = new ReplyAttempt(chat, contact.id);
  const onJob: GenerateOptions['onJob'] = (state, jobId) => {
    attempt.jobState = state;
    options.onJob?.(state, jobId);
  };
  chat.start(attempt);
  try {
    const context = await readReplyContext(attempt, contact, input, { ...options, onJob });
    const outcome = await decideOnTransfersAndReply(context);
    chat.finishUnlessDisplaying(attempt.id);
    return outcome;
  } catch (error) {
    return endFailedReply(attempt, contact, options, error);
  }
}

/**
 * First lets the role decide whether to unblock the user or to accept pending transfers. Then
 * requests a reply, if the user's message still needs one.
 */
async function decideOnTransfersAndReply(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, options, recentMessages } = context;
  // Request no reply yet. The caller requests it as soon as the image or the recording is
  // recognised.
  if (hasPendingRecognition(recentMessages)) return { kind: 'postponed' };

  if (contact.blocked) {
    const messages = await runUnblockDecision(context);
    await deliverReply(context, messages);
    return { kind: 'decided' };
  }
  if (options.skipTransferDecision) return replyWithModel(context);

  const transfers = await letRoleDecidePendingTransfers(context);
  if (transfers.kind !== 'unanswered') return transfers;
  return replyWithModel({ ...context, recentMessages: transfers.recentMessages });
}
