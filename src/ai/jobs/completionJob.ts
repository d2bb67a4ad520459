import { sensorTrack } from '@/core/analytics';
import { apiClient, mayHaveSucceeded, WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { ChatConfig } from '@/model';
import type { PollTiming } from '@/platform/polling';
import {
  normalizeAiMessages,
  submitCompletionJob,
  type AiJobType,
  type AiMessage,
  type CompletionRequestOptions,
} from './completionRequest';
import { isPermanentJobError, JobStillRunningError, toJobError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/**
 * The progress of an AI job:
 * - "ordered": the app is sending the request. The backend may have received the request already,
 *   and charged the user.
 * - "submitted": the backend has accepted the request, and the job's id is known.
 * - "ended": repeating the request is useless. The text has arrived, the request was refused or
 *   never sent, or the job has failed or has timed out too often.
 */
export type AiJobState = 'ordered' | 'submitted' | 'ended';

export interface AiJobOptions extends CompletionRequestOptions {
  polling?: Partial<PollTiming>;
  /**
   * The id of a job from an earlier attempt. If set, the app waits for this job instead of
   * submitting a new one.
   */
  jobId?: string;
  /** Called with each new state, and with the job's id as soon as it is known. */
  onJob?: (state: AiJobState, jobId?: string) => void;
}

/**
 * The timing of the requests for a job's result, in milliseconds. The first request is delayed,
 * because models need several seconds.
 */
const COMPLETION_POLLING_TIMING: Required<PollTiming> = {
  initialDelay: 6000,
  interval: 5000,
  maxTime: 60000,
  minRetries: 5,
};

// Disable error toasts, because the app repeats failed requests, and the caller shows the final
// error.
const fetchCompletionDetails = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/completions/details', { id }, WITHOUT_ERROR_TOASTS);

/**
 * The number of timeouts after which the app gives up on a job. Each timeout takes about a minute,
 * and slow models may need several minutes.
 */
const MAX_JOB_TIMEOUTS = 5;

/**
 * How often waiting for a job has timed out, by job id. Jobs that have ended are removed. All
 * others stay until the app restarts.
 */
const timeoutCountsByJobId = new Map<string, number>();

/** Counts a timeout of a job. Returns the number of its timeouts so far. */
function incrementTimeoutCount(jobId: string): number {
  const count = (timeoutCountsByJobId.get(jobId) ?? 0) + 1;
  timeoutCountsByJobId.set(jobId, count);
  return count;
}

/**
 * Waits for a job, and resolves to its text. Rejects if the job has failed, or is still running
 * after the timeout. Calls `onJob` with "ended" after a success, and after an error that makes it
 * useless to wait for the same job again.
 */
async function waitForCompletion(
  jobId: string,
  timing: PollTiming,
  onJob: AiJobOptions['onJob'],
): Promise<string> {
  onJob?.('submitted', jobId);
  let hasEnded = true;
  try {
    return await pollResult(fetchCompletionDetails, { ...timing, id: jobId });
  } catch (error) {
    hasEnded =
      error instanceof JobStillRunningError
        ? incrementTimeoutCount(jobId) >= MAX_JOB_TIMEOUTS
        : isPermanentJobError(error);
    throw error;
  } finally {
    if (hasEnded) {
      timeoutCountsByJobId.delete(jobId);
      onJob?.('ended', jobId);
    }
  }
}

/**
 * Submits a job, and resolves to its id. Calls `onJob` with "ordered" before the request, and with
 * "ended" if the request has failed and repeating it is useless.
 */
async function submitJob(
  messages: readonly AiMessage[],
  type: AiJobType | undefined,
  routingKey: string,
  options: AiJobOptions,
): Promise<string> {
  const { onJob } = options;
  onJob?.('ordered');
  try {
    return await submitCompletionJob(messages, type, routingKey, options);
  } catch (error) {
    // If the response to the request was lost, the backend may have accepted the job. In that case,
    // do not report "ended", because repeating the request may still succeed.
    if (!mayHaveSucceeded(error)) onJob?.('ended');
    throw error;
  }
}

/**
 * Requests a text from a language model of the backend, and resolves to that text. With
 * `options.jobId`, waits for that job instead of submitting a new one. Rejects if the job is
 * refused, fails, or is still running after the timeout. After a rejection, the caller can wait for
 * the same job again, unless `onJob` was called with "ended".
 */
export async function getBackendAiAsync(
  messages: readonly AiMessage[],
  type?: AiJobType,
  routingKey = 'auto',
  options: AiJobOptions = {},
): Promise<string> {
  const { jobId: earlierJobId, onJob, polling } = options;
  // A job from an earlier attempt may have finished already, so check it immediately.
  const initialDelay = earlierJobId ? 0 : COMPLETION_POLLING_TIMING.initialDelay;
  const timing = { ...COMPLETION_POLLING_TIMING, initialDelay, ...polling };
  try {
    const jobId = earlierJobId || (await submitJob(messages, type, routingKey, options));
    const completion = await waitForCompletion(jobId, timing, onJob);
    sensorTrack.setIsApiActivated(true);
    return completion;
  } catch (error) {
    sensorTrack.setIsApiActivated(false);
    throw toJobError(error);
  }
}

/**
 * Requests a text from the language model that the user has chosen. Despite the name of this
 * function, the text need not be JSON. All requests of the app to language models go through this
 * function. It removes useless fields from the messages, and then calls `getBackendAiAsync`.
 */
export async function getAiJson(
  messages: readonly AiMessage[],
  config: Pick<ChatConfig, 'routingKey'>,
  type?: AiJobType,
  options?: AiJobOptions,
): Promise<string> {
  const routingKey = type === 'summary' ? 'auto' : config.routingKey;
  return getBackendAiAsync(normalizeAiMessages(messages), type, routingKey, options);
}

export type AskModelFunction = typeof getAiJson;
