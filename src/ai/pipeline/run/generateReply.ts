import { sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { reportError } from '@/core/diagnostics';
import { configAtom, store, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { isConnected } from '@/platform/network';
import {
  fetchBotDetail,
  isBotChatForbiddenError,
  isBotNotFoundError,
  pickBotRuntimeFields,
  resolveBotDetailId,
} from '@/roles/contacts';
import type { JobState } from '../../jobs/completionJob';
import { getFailureMessage, isProgrammingError } from '../../jobs/getFailureMessage';
import { toJobError, UNKNOWN_FAILURE_KEY } from '../../jobs/jobErrors';
import { runUnblockDecision } from '../blocking/blockDecisions';
import { hasPendingRecognition } from '../messageUtils';
import { decidePendingTransfers } from '../transfers/decidePendingTransfers';
import type { GenerateOptions, ReplyInput, ReplyOutcome } from '../types';
import { replyWithModel } from './replyWithModel';
import { getChatReplies } from './ChatReplies';
import { deliverReply, storeReplyIfWanted } from './deliverReply';
import { readReplyContext, type ReplyContext } from './replyContext';
import { ReplyRun } from './ReplyRun';

/**
 * Requests a role's reply in its chat, whether or not the chat is open. Stores and shows the reply,
 * or shows why the request has failed. Never rejects.
 *
 * The attempt may be interrupted:
 * - The user signs out, or another browser tab takes over the chats: returns "cancelled". The reply
 *   is requested again by the other tab, or after the next sign-in.
 * - The user clears the chat, deletes the role, recalls the question or requests another reply:
 *   returns "cancelled". The reply is dropped, except for red packets (gifts of money).
 * - The network is lost: if the caller requests the reply again when the network returns
 *   (`isRetriedWhenOnline`), returns "offline" and shows no error. If not, shows an error and returns
 *   "failed".
 */
export async function generateReply(
  input: ReplyInput,
  options: GenerateOptions = {},
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'roleMissing' };
  const chat = getChatReplies(contact.id);
  const mustWait = store.get(configAtom).replyMode === 'wait' && !options.bypassConcurrentGuard;
  if (chat.isReplying && mustWait) return { kind: 'busy' };

  let jobState: JobState | undefined;
  const onJob: GenerateOptions['onJob'] = (state, jobId) => {
    jobState = state;
    options.onJob?.(state, jobId);
  };
  const run = new ReplyRun(chat, contact.id);
  chat.start(run);
  try {
    const context = await readReplyContext(run, contact, input, { ...options, onJob });
    const outcome = await decideAndReply(context);
    chat.finishUnlessDisplaying(run.id);
    return outcome;
  } catch (error) {
    if (run.isUnwanted) {
      chat.finish(run.id);
      return { kind: 'cancelled', jobState };
    }
    // Hide the typing indicator before showing the error.
    chat.finishUnlessDisplaying(run.id, 'error');
    const failure = error instanceof Error ? error : toJobError(error);
    return handleReplyFailure(run, contact, options, failure, jobState);
  }
}

/**
 * Lets the role first decide whether to unblock the user or to accept pending transfers. Then
 * requests a reply, unless the decision already answers the question.
 */
async function decideAndReply(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, options, recentMessages } = context;
  // Request no reply yet. The caller requests it as soon as the image or the recording is
  // recognised.
  if (hasPendingRecognition(recentMessages)) return { kind: 'postponed' };

  if (contact.blocked) {
    const messages = await runUnblockDecision(context);
    await storeReplyIfWanted(context, messages);
    deliverReply(context, messages);
    return { kind: 'decided' };
  }
  if (options.skipTransferDecision) return replyWithModel(context);

  const transfers = await decidePendingTransfers(context);
  if (transfers.kind !== 'unanswered') return transfers;
  return replyWithModel({ ...context, recentMessages: transfers.recentMessages });
}

/** The server's error code for a persona that the content review has refused. */
const PERSONA_REFUSED_CODE = 1204;

/**
 * Shows the user why the reply has failed. Shows nothing if the device is offline and the caller
 * repeats the request later.
 */
async function handleReplyFailure(
  run: ReplyRun,
  contact: Contact,
  options: GenerateOptions,
  error: Error,
  jobState: JobState | undefined,
): Promise<ReplyOutcome> {
  if (isProgrammingError(error)) reportError(error, { module: 'ai', operation: 'generateReply' });

  // While the device is offline, show no error dialog. The dialog would interrupt the user's
  // typing, and would close when the network returns.
  if (options.isRetriedWhenOnline && jobState !== 'ended') {
    const isOnline = await isConnected();
    if (!isOnline) return { kind: 'offline' };
  }
  if (run.isHandedOver) return { kind: 'cancelled', jobState };

  const { chat } = run;
  const message = getFailureMessage(error, UNKNOWN_FAILURE_KEY);
  if (isInsufficientBalanceError(error)) {
    showInsufficientBalance();
  } else if (getServerError(error).code === PERSONA_REFUSED_CODE) {
    chat.showFailure({ message, isPersonaRefused: true });
  } else if (isBotChatForbiddenError(error)) {
    await markRoleClosed(run, contact);
  } else if (isBotNotFoundError(error)) {
    updateRole(contact.id, { sourceDeleted: true });
  } else {
    trackReplyFailure(message);
    chat.showFailure({ message, isRetry: Boolean(options.replaces) });
  }
  return { kind: 'failed', jobState };
}

const trackReplyFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });

/**
 * Marks a role as closed: the server no longer allows chats with it. Also stores the server's
 * reason in the role's record.
 */
async function markRoleClosed(run: ReplyRun, contact: Contact): Promise<void> {
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  if (run.isHandedOver) return;
  if (bot && !bot.ok && bot.notFound) {
    updateRole(contact.id, { sourceDeleted: true });
    return;
  }
  const serverFields = bot?.ok ? pickBotRuntimeFields(bot.contact) : {};
  updateRole(contact.id, { ...serverFields, canChat: false });
}
