import { describeErrorForLog } from '@/core/api/failures';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal } from '@/core/events';
import { removeThinking } from '@/model/content/removeThinking';
import { poll, type PollTiming } from '@/platform/polling';
import { AuditRejectError, JobFailedError, JobStillRunningError } from './jobErrors';

/** The states of an AI job. */
export enum Status {
  Completed = 'completed',
  Failed = 'failed',
  Pending = 'pending',
  Rejected = 'rejected',
}

export interface AiJobDetails {
  /** A `Status`, or a value that the app does not know. Unknown values count as pending. */
  status: string;
  completion?: string;
  errMsg?: string;
  /** Why moderation has rejected the job, if the server says so. */
  rejectWarning?: string;
}

type EndedJobDetails = AiJobDetails & { status: Exclude<Status, Status.Pending> };

const FINAL_STATUSES = new Set<string>([Status.Completed, Status.Failed, Status.Rejected]);

const hasJobEnded = (details: AiJobDetails): details is EndedJobDetails =>
  FINAL_STATUSES.has(details.status);

interface JobPollOptions extends PollTiming {
  id: string;
}

/**
 * Resolves to undefined while the job is running. Rejects if the request fails. `poll` retries even
 * after a 404, because the server may not find a new job immediately.
 */
async function fetchJobResultIfReady(
  getDetails: (id: string) => Promise<AiJobDetails>,
  id: string,
): Promise<EndedJobDetails | undefined> {
  try {
    const details = await getDetails(id);
    return hasJobEnded(details) ? details : undefined;
  } catch (error) {
    logger.error('pollResult error', describeErrorForLog(error));
    throw error;
  }
}

/**
 * Resolves to the text of a job, which may be empty. Rejects if the job fails or is refused by
 * moderation, if the session ends, or if the final request fails. After a `JobStillRunningError`,
 * the job may still succeed.
 */
export async function pollResult(
  getDetails: (id: string) => Promise<AiJobDetails>,
  { id, ...timing }: JobPollOptions,
): Promise<string> {
  const signal = getSessionSignal();
  const outcome = await poll(() => fetchJobResultIfReady(getDetails, id), signal, timing);
  if (outcome.kind === 'aborted') throw new AbortedError('Session ended during an AI job');
  if (outcome.kind === 'timedOut') throw new JobStillRunningError();
  const { status, completion, errMsg, rejectWarning } = outcome.result;
  if (status === Status.Completed) return removeThinking(completion ?? '');
  // The server's message may quote the user's text, so only log the status.
  logger.error('An AI job has ended:', status);
  throw status === Status.Failed
    ? new JobFailedError(errMsg ?? '')
    : new AuditRejectError(rejectWarning);
}
