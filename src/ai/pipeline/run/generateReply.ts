import { sensorTrack } from '@/core/analytics';
import { readFailure } from '@/core/api';
import { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
import { reportError } from '@/core/diagnostics';
import { changeRole, configAtom, store } from '@/core/state';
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
import { getFailureWords, isDefect } from '../../jobs/getFailureWords';
import { toJobError, UNKNOWN_FAILURE } from '../../jobs/jobErrors';
import { runUnblockDecision } from '../blocking/blocking';
import { hasPendingRecognition } from '../chatTurn';
import { decideTransfers } from '../transfers/decideTransfers';
import type { GenerateOptions, ReplyInput, ReplyOutcome } from '../types';
import { answerWithModel } from './answerWithModel';
import { getChatReplies } from './ChatReplies';
import { deliverReply, saveReply } from './deliverReply';
import { readReplyContext, type ReplyContext } from './replyContext';
import { ReplyRun } from './ReplyRun';

/**
 * Has a role reply to its chat, whether or not the chat is open. Stores and shows the reply, or shows
 * why there is none. Never rejects.
 */
export async function generateReply(
  input: ReplyInput,
  options: GenerateOptions = {},
): Promise<ReplyOutcome> {
  const { contact } = input;
  if (!contact) return { kind: 'skipped' };
  const chat = getChatReplies(contact.id);
  const mustWait = store.get(configAtom).replyMode === 'wait' && !options.bypassConcurrentGuard;
  if (chat.isAnswering && mustWait) return { kind: 'skipped' };

  let jobState: JobState | undefined;
  const onJob: GenerateOptions['onJob'] = (state, jobId) => {
    jobState = state;
    options.onJob?.(state, jobId);
  };
  const run = new ReplyRun(chat, contact.id);
  chat.start(run);
  try {
    const context = await readReplyContext(run, contact, input, { ...options, onJob });
    const outcome = await answer(context);
    chat.finishUnlessDisplaying(run.id);
    return outcome;
  } catch (error) {
    if (run.isOver) {
      chat.finish(run.id);
      return { kind: 'cancelled', jobState };
    }
    chat.finishUnlessDisplaying(run.id, 'error');
    const failure = error instanceof Error ? error : toJobError(error);
    return handleFailure(run, contact, options, failure, jobState);
  }
}

/** Has the role make the decisions that come before a reply, and then reply. */
async function answer(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, options, window } = context;
  // The caller asks again once the image or the recording is understood.
  if (hasPendingRecognition(window)) return { kind: 'postponed' };

  if (contact.blocked) {
    const messages = await runUnblockDecision(context);
    await saveReply(context, messages);
    deliverReply(context, messages);
    return { kind: 'decided' };
  }
  if (options.skipTransferDecision) return answerWithModel(context);

  const transfers = await decideTransfers(context);
  if (transfers.kind !== 'unanswered') return transfers;
  return answerWithModel({ ...context, window: transfers.window });
}

/** The backend's code for a persona that its content review refuses. */
const PERSONA_REFUSED = 1204;

/** Shows the user why there is no reply, unless the caller asks again when the network returns. */
async function handleFailure(
  run: ReplyRun,
  contact: Contact,
  options: GenerateOptions,
  error: Error,
  jobState: JobState | undefined,
): Promise<ReplyOutcome> {
  if (isDefect(error)) reportError(error, { module: 'ai', operation: 'generateReply' });

  // A dialog would take the focus from a user who keeps typing, and close when the network returns.
  if (options.isRetriedWhenOnline && jobState !== 'ended') {
    const isOnline = await isConnected();
    if (!isOnline) return { kind: 'offline' };
  }
  if (run.isHandedOver) return { kind: 'cancelled', jobState };

  const { chat } = run;
  const message = getFailureWords(error, UNKNOWN_FAILURE);
  if (isInsufficientBalanceError(error)) {
    tellInsufficientBalance();
  } else if (readFailure(error).code === PERSONA_REFUSED) {
    chat.fail({ message, isPersonaRefused: true });
  } else if (isBotChatForbiddenError(error)) {
    await closeChat(run, contact);
  } else if (isBotNotFoundError(error)) {
    changeRole(contact.id, { sourceDeleted: true });
  } else {
    trackFailure(message);
    chat.fail({ message, isRetry: Boolean(options.replaces) });
  }
  return { kind: 'failed', jobState };
}

const trackFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });

/** Marks a role that the user may no longer chat with, with the reason from its server record. */
async function closeChat(run: ReplyRun, contact: Contact): Promise<void> {
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  if (run.isHandedOver) return;
  if (bot && !bot.ok && bot.notFound) {
    changeRole(contact.id, { sourceDeleted: true });
    return;
  }
  const serverFields = bot?.ok ? pickBotRuntimeFields(bot.contact) : {};
  changeRole(contact.id, { ...serverFields, canChat: false });
}
