import { sensorTrack } from '@/core/analytics';
import { apiClient, mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { ChatConfig } from '@/model';
import type { PollTiming } from '@/platform/polling';
import {
  submitCompletionJob,
  type AiRequestMessage,
  type CompletionJobType,
  type CompletionRequest,
  type CompletionRequestOptions,
} from './completionRequest';
import { isPermanentJobError, JobStillRunningError, toJobError } from './jobErrors';
import { pollResult, type AiJobDetails } from './pollResult';

/**
 * The progress of an AI job:
 * - "ordered": the request is being sent. To avoid a second payment, only retry with the same
 *   `idempotencyKey`.
 * - "submitted": the job has an id. After a timeout, wait for the job again with its `jobId`.
 * - "ended": the job has succeeded or failed, or the app has given up on it. To get a new result,
 *   use a new `idempotencyKey`.
 */
export type CompletionJobState = 'ordered' | 'submitted' | 'ended';

export interface CompletionJobOptions extends CompletionRequestOptions {
  polling?: Partial<PollTiming>;
  /**
   * The id of a job from an earlier attempt. If set, the app waits for this job instead of
   * submitting a new one.
   */
  jobId?: string;
  /** Called with each new state, and with the job's id as soon as it is known. */
  onJob?: (state: CompletionJobState, jobId?: string) => void;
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

/**
 * Asks the language model that the user has chosen, and resolves to its response. The response is
 * any text: only the prompt decides whether the text is JSON.
 *
 * Rejects if the job fails or is still running after the timeout. For a retry, pass the
 * `idempotencyKey` or `jobId` of the first attempt, so that the user pays only once.
 */
export async function getAiJson(
  messages: readonly AiRequestMessage[],
  config: Pick<ChatConfig, 'routingKey'>,
  type?: CompletionJobType,
  options?: CompletionJobOptions,
): Promise<string> {
  // The backend chooses the model for summaries.
  const routingKey = type === 'summary' ? 'auto' : config.routingKey;
  return getBackendAiAsync(messages, type, routingKey, options);
}

export type GetAiJsonFunction = typeof getAiJson;

/** Works like `getAiJson`, but always asks the model that `routingKey` selects. */
export async function getBackendAiAsync(
  messages: readonly AiRequestMessage[],
  type?: CompletionJobType,
  routingKey = 'auto',
  { jobId: earlierJobId, onJob, polling, ...requestOptions }: CompletionJobOptions = {},
): Promise<string> {
  // A job from an earlier attempt may have finished already, so check it immediately.
  const initialDelay = earlierJobId ? 0 : COMPLETION_POLLING_TIMING.initialDelay;
  const timing = { ...COMPLETION_POLLING_TIMING, initialDelay, ...polling };
  try {
    const request = { ...requestOptions, messages, type, routingKey };
    const jobId = earlierJobId || (await submitJob(request, onJob));
    const completion = await waitForAiJobResult(jobId, timing, onJob);
    sensorTrack.setIsApiActivated(true);
    return completion;
  } catch (error) {
    sensorTrack.setIsApiActivated(false);
    throw toJobError(error);
  }
}

async function submitJob(
  request: CompletionRequest,
  onJob: CompletionJobOptions['onJob'],
): Promise<string> {
  onJob?.('ordered');
  try {
    return await submitCompletionJob(request);
  } catch (error) {
    // If only the response was lost, the backend may have accepted the job, so do not report
    // "ended".
    if (!mayServerHaveProcessedRequest(error)) onJob?.('ended');
    throw error;
  }
}

/**
 * The number of timeouts after which the app gives up on a job. Each timeout takes about a minute,
 * and slow models may need several minutes.
 */
const MAX_JOB_TIMEOUTS = 5;
const timeoutCountsByJobId = new Map<string, number>();

function incrementTimeoutCount(jobId: string): number {
  const count = (timeoutCountsByJobId.get(jobId) ?? 0) + 1;
  timeoutCountsByJobId.set(jobId, count);
  return count;
}

/**
 * Resolves to the text of a job. Rejects if the job fails or takes too long. Calls the callback
 * `onJob` with "ended" if the caller must not wait for the same job again.
 */
async function waitForAiJobResult(
  jobId: string,
  timing: PollTiming,
  onJob: CompletionJobOptions['onJob'],
): Promise<string> {
  onJob?.('submitted', jobId);
  let hasEnded = true;
  try {
    return await pollResult(fetchCompletionJobDetails, { ...timing, id: jobId });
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

// Disable error toasts, because the app repeats failed requests, and the caller shows the final
// error.
const fetchCompletionJobDetails = (id: string): Promise<AiJobDetails> =>
  apiClient.get('/v1/ai/chat/completions/details', { id }, WITHOUT_ERROR_TOASTS);
