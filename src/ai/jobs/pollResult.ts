import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal } from '@/core/events';
import { withoutThinking } from '@/model/content/withoutThinking';
import { poll, type PollTiming } from '@/platform/polling';
import { AuditRejectError, JobFailedError, JobStillRunsError } from './jobErrors';

/** How a job on the backend stands; every other answer means that it still runs. */
export enum Status {
  Completed = 'completed',
  Failed = 'failed',
  Pending = 'pending',
  Rejected = 'rejected',
}

const ENDS: string[] = [Status.Completed, Status.Failed, Status.Rejected];

export interface JobDetails {
  status: Status | string;
  completion?: string;
  errMsg?: string;
  /** What a rejected job was about, where that needs more than a refusal. */
  rejectWarning?: string;
}

export interface PollOptions extends PollTiming {
  id: string;
}

async function look(getDetails: (id: string) => Promise<JobDetails>, id: string) {
  try {
    const details = await getDetails(id);
    return ENDS.includes(details.status) ? details : undefined;
  } catch (error) {
    logger.error('pollResult error', error instanceof Error ? error.message : 'request refused');
    throw error;
  }
}

/**
 * Asks for a job's details until it has ended, and gives what it completed with. It stops with
 * the session: the next user has no business with the job.
 */
export async function pollResult(
  getDetails: (id: string) => Promise<JobDetails>,
  { id, ...timing }: PollOptions,
): Promise<string> {
  const signal = getSessionSignal();
  const details = await poll(() => look(getDetails, id), signal, timing);
  if (!details && signal.aborted) throw new AbortedError('Session ended during an AI job');
  if (!details) throw new JobStillRunsError();
  // The server's words may quote what the user wrote, so that only the kind of a verdict is logged.
  if (details.status !== Status.Completed) logger.error('An AI job has ended:', details.status);
  if (details.status === Status.Failed) throw new JobFailedError(details.errMsg ?? '');
  if (details.status === Status.Rejected) throw new AuditRejectError(details.rejectWarning);
  return withoutThinking(details.completion ?? '');
}
