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
import { isBusinessError, JobStillRunsError, toJobError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/** A message in a request to a language model. */
export interface AiMessage {
  role: MessageRole;
  content: string;
}

/** The purpose of a job. Undefined for ordinary replies. */
export type AiJobType =
  | 'transfer'
  | 'red_packet'
  | 'background'
  | 'summary'
  | 'json_fix_free'
  | 'character_card_free'
  | 'call_opening';

/**
 * How far a job has come:
 * - "ordered": the app is sending the order. The backend may have received it, and charged for it.
 * - "submitted": the backend has accepted the order, and the job's id is known.
 * - "ended": repeating the order is useless. The text has arrived, the order was refused or never
 *   sent, the job has failed, or the app has waited for the job too often.
 */
export type JobState = 'ordered' | 'submitted' | 'ended';

export interface AiJobOptions {
  /** The role's bot on the server. Only sent together with `botSettingVersion`. */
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

/** Models need several seconds, so the first check for a result is delayed. */
const COMPLETION_POLLING_TIMING: Required<PollTiming> = {
  initialDelay: 6000,
  interval: 5000,
  maxTime: 60000,
  minRetries: 5,
};

const FIELDS_HIDDEN_FROM_MODELS = ['url', 'duration', 'convertedAt', 'remoteUrl', 'messageId'];

/** Removes fields that a model does not need from the role's messages, such as local file paths. */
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

// These requests show no error toasts: the caller shows the final error, and the polling repeats
// failed checks.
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
 * After this number of timeouts, the app gives up waiting for a job. A timeout takes about a
 * minute, and a slow model may need several minutes.
 */
const MAX_JOB_TIMEOUTS = 5;

/** How many times the app has waited for a job until the timeout, by the job's id. */
const timeoutCounts = new Map<string, number>();

/** Whether the job has failed for good, or the app has waited for it too often. */
function isJobOver(jobId: string, error: unknown): boolean {
  if (error instanceof JobStillRunsError)
    return (timeoutCounts.get(jobId) ?? 0) >= MAX_JOB_TIMEOUTS;
  return isBusinessError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
}

/**
 * Submits a completion job, or continues with the one in `options.jobId`, and resolves to the
 * model's text. Rejects if the job is refused, fails, or is still running after the timeout. The
 * caller can then wait for the same job again, unless `onJob` was called with "ended".
 */
export async function getBackendAiAsync(
  messages: readonly AiMessage[],
  type?: AiJobType,
  routingKey = 'auto',
  options: AiJobOptions = {},
): Promise<string> {
  const { onJob, polling } = options;
  let { jobId } = options;
  // A job from an earlier attempt may have ended already, so check it at once.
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
    // Without a response to the order, the backend may have accepted it, so the order is not over.
    const isOver = jobId ? isJobOver(jobId, error) : !mayHaveSucceeded(error);
    if (isOver) onJob?.('ended', jobId);
    sensorTrack.setIsApiActivated(false);
    throw toJobError(error);
  }
}

/**
 * Requests a text from a language model. All such requests of the app go through this function.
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

export type RequestCompletion = typeof getAiJson;
