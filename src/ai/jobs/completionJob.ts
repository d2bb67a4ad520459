import { sensorTrack } from '@/core/analytics';
import { apiClient, FINAL_ANSWERS, isRefused, mayHaveHappened, QUIETLY } from '@/core/api';
import { tryParse } from '@/core/app';
import { DEFAULT_AUDIT_GROUP_ID } from '@/core/uploads';
import type { ChatConfig, MessageRole } from '@/model';
import type { PollTiming } from '@/platform/polling';
import { toRequestBillTitle } from './billTitles';
import { isBusinessError, JobStillRunsError, toJobError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/** One message as a model receives it. */
export interface AiMessage {
  role: MessageRole;
  content: string;
}

/** What a job is for, where it is more than an ordinary reply. */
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
  /** The role's bot on the server. It travels only together with the version of its settings. */
  botTemplateId?: string;
  botSettingVersion?: string | number;
  /** The job's title on the user's bill, as it stands in the code. */
  billTitle?: string;
  /** The server's conversation. */
  cid?: string;
  polling?: Partial<PollTiming>;
  /** A job that was submitted before and has not been waited for. */
  jobId?: string;
  /** What is asked with the same key once more, because the app died, is not paid for again. */
  idempotencyKey?: string;
  /** Told of each state, with the job's id as soon as that is known. */
  onJob?: (state: JobState, jobId?: string) => void;
}

/** A model takes seconds to answer, so that the first look waits. */
const COMPLETION_POLLING: Required<PollTiming> = {
  initialDelay: 6000,
  interval: 5000,
  maxTime: 60000,
  minRetries: 5,
};

const MEDIA_FIELDS = ['url', 'duration', 'convertedAt', 'remoteUrl', 'messageId'];

/** Keeps local file paths, durations and message ids of the role's messages from the model. */
export function normalizeAiMessages(messages: readonly AiMessage[]): AiMessage[] {
  return messages.map((message) => {
    const action = message.role === 'assistant' ? tryParse(message.content) : null;
    if (!action || typeof action !== 'object' || Array.isArray(action)) return message;
    const told = Object.entries(action).filter(([field]) => !MEDIA_FIELDS.includes(field));
    return { role: message.role, content: JSON.stringify(Object.fromEntries(told)) };
  });
}

function buildBody(
  messages: readonly AiMessage[],
  type: AiJobType | undefined,
  routingKey: string,
  { botTemplateId, botSettingVersion, cid, billTitle, idempotencyKey }: AiJobOptions,
) {
  return {
    routingKey,
    ...(botTemplateId && botSettingVersion ? { botTemplateId, botSettingVersion } : {}),
    ...(cid ? { cid } : {}),
    contentReviewGroup: DEFAULT_AUDIT_GROUP_ID,
    messages: messages.map(({ role, content }) => ({ role, content })),
    ...(type ? { type } : {}),
    ...(billTitle ? { billTitle: toRequestBillTitle(billTitle) } : {}),
    ...(idempotencyKey ? { idempotencyKey } : {}),
  };
}

// Whoever asks tells the user of a failure in one place, and a failed look is followed by others.
const getCompletionDetails = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/completions/details', { id }, QUIETLY);

async function submit(body: ReturnType<typeof buildBody>): Promise<string> {
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/completions/async', body, {
    ...QUIETLY,
    needs: 'id',
    isRepeatable: Boolean(body.idempotencyKey),
  });
  return id;
}

/** A model on a computer without a graphics card needs minutes. What runs on after five may never end. */
const MOST_WAITS = 5;

/** How often a job was waited for in vain. */
const waits = new Map<string, number>();

/** Whether nothing more can be learned of a job. */
function isLost(jobId: string, error: unknown): boolean {
  if (!(error instanceof JobStillRunsError)) {
    return isBusinessError(error) || isRefused(error, FINAL_ANSWERS);
  }
  const count = (waits.get(jobId) ?? 0) + 1;
  waits.set(jobId, count);
  return count >= MOST_WAITS;
}

/** Submits a completion job and waits for its text. */
export async function getBackendAiAsync(
  messages: readonly AiMessage[],
  type?: AiJobType,
  routingKey = 'auto',
  options: AiJobOptions = {},
): Promise<string> {
  const { onJob, polling } = options;
  let { jobId } = options;
  const timing = { ...COMPLETION_POLLING, ...(jobId && { initialDelay: 0 }), ...polling };
  try {
    if (!jobId) {
      onJob?.('ordered');
      jobId = await submit(buildBody(messages, type, routingKey, options));
    }
    onJob?.('submitted', jobId);
    const completion = await pollResult(getCompletionDetails, { ...timing, id: jobId });
    onJob?.('ended', jobId);
    sensorTrack.setIsApiActivated(true);
    return completion;
  } catch (error) {
    if (jobId ? isLost(jobId, error) : !mayHaveHappened(error)) onJob?.('ended', jobId);
    sensorTrack.setIsApiActivated(false);
    throw toJobError(error);
  }
}

/** The one way to a language model. */
export async function getAiJson(
  messages: readonly AiMessage[],
  config: Pick<ChatConfig, 'routingKey'>,
  type?: AiJobType,
  options?: AiJobOptions,
): Promise<string> {
  const routingKey = type === 'summary' ? 'auto' : config.routingKey;
  return getBackendAiAsync(normalizeAiMessages(messages), type, routingKey, options);
}

export type AskModel = typeof getAiJson;
