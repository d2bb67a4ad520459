import { logger } from '@/core/diagnostics';
import { OutlivedError, startSessionWork } from '@/core/events';
import { AuditRejectError, isBusinessError, JobFailedError, POLLING_TIMED_OUT } from './jobErrors';

/** How a job on the backend stands; every other answer means that it still runs. */
export enum Status {
  Completed = 'completed',
  Failed = 'failed',
  Pending = 'pending',
  Rejected = 'rejected',
}

export interface JobDetails {
  status: Status | string;
  completion?: string;
  errMsg?: string;
  /** What a rejected job was about, where that needs more than a refusal. */
  rejectWarning?: string;
}

/** Times in milliseconds. */
export interface PollTiming {
  /** How long to go on asking, counted from the first look. */
  maxTime: number;
  /** The pause after each look. */
  interval: number;
  /** The least number of looks, however slow the answers are. */
  minRetries?: number;
  /** The pause before the first look. */
  initialDelay?: number;
}

export interface PollOptions extends PollTiming {
  id: string;
}

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Server texts may quote what the user wrote, so that only the kind of a verdict is logged. */
function nameFailure(error: unknown): string {
  if (isBusinessError(error)) return error.name;
  return error instanceof Error ? error.message : 'request refused';
}

async function look(getDetails: (id: string) => Promise<JobDetails>, id: string) {
  const { status, completion, errMsg, rejectWarning } = await getDetails(id);
  if (status === Status.Completed) return { completion: completion ?? '' };
  if (status === Status.Failed) throw new JobFailedError(errMsg ?? '');
  if (status === Status.Rejected) throw new AuditRejectError(rejectWarning);
  return null;
}

/**
 * Asks for a job's details until it has ended, and gives what it completed with. It stops with
 * the session: the next user has no business with the job.
 */
export async function pollResult(
  getDetails: (id: string) => Promise<JobDetails>,
  { id, maxTime, interval, minRetries = 3, initialDelay = 0 }: PollOptions,
): Promise<string> {
  const { isOutlived } = startSessionWork();
  if (initialDelay > 0) await wait(initialDelay);
  let end = Date.now() + maxTime;
  let lastFailure: { error: unknown } | null = null;
  // What has come during the last wait is not missed.
  let isLastLook = false;

  for (let looks = 1; ; looks++) {
    if (isOutlived()) throw new OutlivedError('Session ended during an AI job');
    try {
      const result = await look(getDetails, id);
      if (result) return result.completion;
      lastFailure = null;
    } catch (error) {
      logger.error('pollResult error', nameFailure(error));
      if (isBusinessError(error)) throw error;
      lastFailure = { error };
    }
    if (isLastLook) throw lastFailure ? lastFailure.error : new Error(POLLING_TIMED_OUT);
    const waitingSince = Date.now();
    await wait(interval);
    // A phone freezes an app that is left, and the clock goes on: nobody has waited meanwhile. And a
    // clock that is put back must not make the wait longer.
    end += Date.now() - waitingSince - interval;
    isLastLook = Date.now() >= end && looks >= minRetries;
  }
}
