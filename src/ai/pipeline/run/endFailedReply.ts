import { sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { reportError, runInBackground } from '@/core/diagnostics';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { isConnected } from '@/platform/network';
import {
  fetchBotDetail,
  isBotChatForbiddenError,
  isBotNotFoundError,
  pickBotRuntimeFields,
  resolveBotDetailId,
} from '@/roles/contacts';
import { getFailureMessage, isProgrammingError } from '../../jobs/getFailureMessage';
import { JobFailedError, toJobError, UNKNOWN_ERROR_TRANSLATION_KEY } from '../../jobs/jobErrors';
import type { GenerateOptions, ReplyOutcome } from '../types';
import type { ReplyAttempt } from './ReplyAttempt';

/**
 * Ends a failed attempt to get a reply, and shows the reason. Shows no error if the reply was
 * cancelled, or if the caller retries when the device is online again. Never rejects.
 */
export async function endFailedReply(
  attempt: ReplyAttempt,
  contact: Contact,
  options: GenerateOptions,
  cause: unknown,
): Promise<ReplyOutcome> {
  const { chat, jobState } = attempt;
  const isWaitingForNetwork = await willRetryWhenOnline(attempt, options);
  if (attempt.isCancelled) {
    chat.finish(attempt.id);
    return { kind: 'cancelled', jobState };
  }
  // Hide the typing indicator before showing the error.
  chat.finishUnlessDisplaying(attempt.id, 'error');
  const error = cause instanceof Error ? cause : toJobError(cause);
  if (isProgrammingError(error)) reportError(error, { module: 'ai', operation: 'generateReply' });
  // While the device is offline, show no error dialog. The dialog would interrupt the user's
  // typing, and would close when the network returns.
  if (isWaitingForNetwork) return { kind: 'offline' };
  handleReplyFailure(attempt, contact, options, error);
  return { kind: 'failed', jobState };
}

/** Whether the device is offline and the caller will request the reply again when it is online. */
async function willRetryWhenOnline(
  { jobState }: ReplyAttempt,
  { isRetriedWhenOnline }: GenerateOptions,
): Promise<boolean> {
  if (!isRetriedWhenOnline || jobState === 'ended') return false;
  const isOnline = await isConnected();
  return !isOnline;
}

const PERSONA_REJECTED_BY_MODERATION_CODE = 1204;

/**
 * Shows the user why the reply has failed. If the role is no longer available, shows no error, but
 * marks the role as unavailable. The chat then shows that the role is unavailable.
 */
function handleReplyFailure(
  attempt: ReplyAttempt,
  contact: Contact,
  options: GenerateOptions,
  error: Error,
): void {
  const message = getFailureMessage(error, UNKNOWN_ERROR_TRANSLATION_KEY);
  if (isInsufficientBalanceError(error)) {
    showInsufficientBalance();
    return;
  }
  if (getServerError(error).code === PERSONA_REJECTED_BY_MODERATION_CODE) {
    attempt.chat.screens.showFailure({ message, isPersonaRefused: true });
    return;
  }
  if (isBotChatForbiddenError(error)) {
    const context = { module: 'ai', operation: 'markRoleUnavailable' };
    runInBackground(markRoleUnavailable(attempt, contact), context);
    return;
  }
  if (isBotNotFoundError(error)) {
    updateRole(contact.id, { sourceDeleted: true });
    return;
  }
  // Send only the name of a failed job's error to analytics, because the server's message may quote
  // the chat.
  trackReplyFailure(error instanceof JobFailedError ? error.name : message);
  attempt.chat.screens.showFailure({ message, isRetry: Boolean(options.replaces) });
}

const trackReplyFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });

/** Fetches the reason why a role is unavailable, and stores the reason in the role's record. */
async function markRoleUnavailable(attempt: ReplyAttempt, contact: Contact): Promise<void> {
  const botId = resolveBotDetailId(contact);
  const bot = botId ? await fetchBotDetail(botId) : undefined;
  // If the session has ended during the request (`isHandedOver`), do not change the role. The
  // stored roles may now belong to the next user, or another browser tab may be using them.
  if (attempt.isHandedOver) return;
  if (bot && !bot.ok && bot.notFound) {
    updateRole(contact.id, { sourceDeleted: true });
    return;
  }
  const serverFields = bot?.ok ? pickBotRuntimeFields(bot.contact) : {};
  updateRole(contact.id, { ...serverFields, canChat: false });
}
