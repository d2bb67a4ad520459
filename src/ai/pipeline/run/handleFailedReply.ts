import { sensorTrack } from '@/core/analytics';
import { getServerError } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { reportError, runInBackground } from '@/core/diagnostics';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { isConnected } from '@/platform/network';
import { isBotChatForbiddenError, isBotNotFoundError } from '@/roles/contacts';
import type { CompletionJobState } from '../../jobs/completionJob';
import { getFailureMessage, isProgrammingError } from '../../jobs/getFailureMessage';
import { JobFailedError, UNKNOWN_ERROR_TRANSLATION_KEY } from '../../jobs/jobErrors';
import type { GenerateOptions, ReplyOutcome } from '../types';
import type { ChatReplyManager } from './ChatReplyManager';
import { markRoleUnavailable } from './markRoleUnavailable';
import type { ReplyAttempt } from './ReplyAttempt';

interface FailedReply {
  attempt: ReplyAttempt;
  chat: ChatReplyManager;
  contact: Contact;
  options: GenerateOptions;
  /** The last known state of the model's job. Undefined if the app has not requested the job. */
  jobState: CompletionJobState | undefined;
}

type FailureReason =
  | 'cancelled'
  /** The device is offline, and the caller requests the reply again when the network returns. */
  | 'offline'
  | 'insufficientBalance'
  | 'personaRejected'
  | 'roleUnavailable'
  | 'roleDeleted'
  | 'other';

const PERSONA_REJECTED_BY_MODERATION_CODE = 1204;

async function findFailureReason(
  error: unknown,
  { attempt, options, jobState }: FailedReply,
): Promise<FailureReason> {
  let isOffline = false;
  if (options.isRetriedWhenOnline && jobState !== 'ended') isOffline = !(await isConnected());
  // Check this after the last `await`, because the reply can be cancelled at any time.
  if (attempt.cancelReason) return 'cancelled';
  if (isOffline) return 'offline';
  if (isInsufficientBalanceError(error)) return 'insufficientBalance';
  if (getServerError(error).code === PERSONA_REJECTED_BY_MODERATION_CODE) return 'personaRejected';
  if (isBotChatForbiddenError(error)) return 'roleUnavailable';
  if (isBotNotFoundError(error)) return 'roleDeleted';
  return 'other';
}

/** Shows the user why a reply has failed, if necessary. Never rejects. */
export async function handleFailedReply(error: unknown, reply: FailedReply): Promise<ReplyOutcome> {
  const { attempt, chat, contact, options, jobState } = reply;
  const reason = await findFailureReason(error, reply);
  if (reason === 'cancelled') return { kind: 'cancelled', jobState };

  // Hide the typing indicator before showing the error.
  chat.finishUnlessDisplaying(attempt, 'error');
  if (isProgrammingError(error)) reportError(error, { module: 'ai', operation: 'generateReply' });
  const message = getFailureMessage(error, UNKNOWN_ERROR_TRANSLATION_KEY);
  switch (reason) {
    case 'offline':
      // Show no error dialog. It would interrupt the user's typing, and close when the network
      // returns.
      return { kind: 'offline' };
    case 'insufficientBalance':
      showInsufficientBalance();
      break;
    case 'personaRejected':
      chat.screens.showFailure({ message, isPersonaRefused: true });
      break;
    case 'roleUnavailable':
      // Show no error, because the chat then shows that the role is unavailable.
      runInBackground(markRoleUnavailable(contact), {
        module: 'ai',
        operation: 'markRoleUnavailable',
      });
      break;
    case 'roleDeleted':
      updateRole(contact.id, { sourceDeleted: true });
      break;
    case 'other':
      // Send only the name of a failed job's error to analytics, because the server's message may
      // quote the chat.
      trackReplyFailure(error instanceof JobFailedError ? error.name : message);
      chat.screens.showFailure({ message, isRetry: Boolean(options.replaces) });
      break;
  }
  return { kind: 'failed', jobState };
}

const trackReplyFailure = (content: string): void =>
  sensorTrack.view('receive_message_failed', {
    content_info: { content, source: 'backend_api', time: String(Date.now()), type: 'MESSAGE' },
  });
