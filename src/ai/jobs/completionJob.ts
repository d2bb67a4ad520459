import { sensorTrack } from '@/core/analytics';
import {
  apiClient,
  isRejectedByServer,
  mayHaveSucceeded,
  PERMANENT_ERROR_STATUSES,
  WITHOUT_ERROR_TOASTS,
} from '@/core/api';
import { tryParse } from '@/core/app';
import { DEFAULT_AUDIT_GROUP_ID } from '@/core/uploads';
import type { ChatConfig, MessageRole } from '@/model';
import type { PollTiming } from '@/platform/polling';
import { toRequestBillTitle } from './billTitles';
import { isFinalJobError, JobStillRunsError, toJobError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/** A message in a request to a language model. */
export interface AiMessage {
  role: MessageRole;
  content: string;
}

/** The purpose of an AI job. Undefined for ordinary replies. */
export type AiJobType =
  | 'transfer'
  | 'red_packet'
  | 'background'
  | 'summary'
  | 'json_fix_free'
  | 'character_card_free'
  | 'call_opening';

/**
 * The progress of an AI job:
 * - "ordered": the app is sending the request. The backend may have received the request already,
 *   and charged the user.
 * - "submitted": the backend has accepted the request, and the job's id is known.
 * - "ended": repeating the request is useless. The text has arrived, the request was refused or
 *   never sent, or the job has failed or has timed out too often.
 */
export type JobState = 'ordered' | 'submitted' | 'ended';

export interface AiJobOptions {
  /** The id of the role on the server. Only sent if `botSettingVersion` is also set. */
  botTemplateId?: string;
  botSettingVersion?: string | number;
  /** The job's title on the user's bill. A translation key. */
  billTitle?: string;
  /** The id of the conversation on the server. */
  cid?: string;
  polling?: Partial<PollTiming>;
  /**
   * The id of a job from an earlier attempt. The app then waits for that job, and submits no new
   * one.
   */
  jobId?: string;
  /** The idempotency key. The backend charges only once for all requests with the same key. */
  idempotencyKey?: string;
  /** Called with each new state, and with the job's id as soon as it is known. */
  onJob?: (state: JobState, jobId?: string) => void;
}

/**
 * The timing of the requests for a job's result, in milliseconds. The first request is late, since
 * models need several seconds.
 */
const COMPLETION_POLLING_TIMING: Required<PollTiming> = {
  initialDelay: 6000,
  interval: 5000,
  maxTime: 60000,
  minRetries: 5,
};

const FIELDS_HIDDEN_FROM_MODELS = ['url', 'duration', 'convertedAt', 'remoteUrl', 'messageId'];

/**
 * Removes fields that are useless for a model, such as local file paths, from the role's messages.
 */
export function normalizeAiMessages(messages: readonly AiMessage[]): AiMessage[] {
  return messages.map((message) => {
    const action = message.role === 'assistant' ? tryParse(message.content) : null;
    if (!action || typeof action !== 'object' || Array.isArray(action)) return message;
    const sentFields = Object.entries(action).filter(
      ([field]) => !FIELDS_HIDDEN_FROM_MODELS.includes(field),
    );
    return { role: message.role, content: JSON.stringify(Object.fromEntries(sentFields)) };
  });
}

/** Builds the body of the request. Undefined fields are not sent. */
function buildCompletionBody(
  messages: readonly AiMessage[],
  type: AiJobType | undefined,
  routingKey: string,
  { botTemplateId, botSettingVersion, cid, billTitle, idempotencyKey }: AiJobOptions,
) {
  const hasVersionedBot = Boolean(botTemplateId && botSettingVersion);
  return {
    routingKey,
    botTemplateId: hasVersionedBot ? botTemplateId : undefined,
    botSettingVersion: hasVersionedBot ? botSettingVersion : undefined,
    cid: cid || undefined,
    contentReviewGroup: DEFAULT_AUDIT_GROUP_ID,
    messages: messages.map(({ role, content }) => ({ role, content })),
    type,
    billTitle: billTitle ? toRequestBillTitle(billTitle) : undefined,
    idempotencyKey: idempotencyKey || undefined,
  };
}

// Disable error toasts: failed checks are repeated, and the caller shows the final error.
const fetchCompletionDetails = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/completions/details', { id }, WITHOUT_ERROR_TOASTS);

async function submitCompletionJob(body: ReturnType<typeof buildCompletionBody>): Promise<string> {
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/completions/async', body, {
    ...WITHOUT_ERROR_TOASTS,
    needs: 'id',
    isRepeatable: Boolean(body.idempotencyKey),
  });
  return id;
}

/**
 * How many times the app waits for a job until the timeout, before it gives up the job. Each wait
 * takes about a minute, and slow models may need several minutes.
 */
const MAX_JOB_TIMEOUTS = 5;

/** How many times the app has waited for a job until the timeout, by job id. */
const timeoutCounts = new Map<string, number>();

/** Whether to give up a job, because the job has failed or has timed out too often. */
function isJobOver(jobId: string, error: unknown): boolean {
  if (error instanceof JobStillRunsError)
    return (timeoutCounts.get(jobId) ?? 0) >= MAX_JOB_TIMEOUTS;
  return isFinalJobError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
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
  const { onJob, polling } = options;
  let { jobId } = options;
  // A job from an earlier attempt may have finished already, so check it immediately.
  const initialDelay = jobId ? 0 : COMPLETION_POLLING_TIMING.initialDelay;
  const timing = { ...COMPLETION_POLLING_TIMING, initialDelay, ...polling };
  try {
    if (!jobId) {
      onJob?.('ordered');
      jobId = await submitCompletionJob(buildCompletionBody(messages, type, routingKey, options));
    }
    onJob?.('submitted', jobId);
    const completion = await pollResult(fetchCompletionDetails, { ...timing, id: jobId });
    onJob?.('ended', jobId);
    sensorTrack.setIsApiActivated(true);
    return completion;
  } catch (error) {
    if (jobId && error instanceof JobStillRunsError) {
      timeoutCounts.set(jobId, (timeoutCounts.get(jobId) ?? 0) + 1);
    }
    // If the response to the request was lost, the backend may have accepted the job. Report
    // "ended" only if the job cannot succeed any more.
    const isOver = jobId ? isJobOver(jobId, error) : !mayHaveSucceeded(error);
    if (isOver) onJob?.('ended', jobId);
    sensorTrack.setIsApiActivated(false);
    throw toJobError(error);
  }
}

/**
 * Requests a text from a language model. All requests to language models go through this function.
 * Rejects if the model fails.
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

export type RequestCompletionFunction = typeof getAiJson;
