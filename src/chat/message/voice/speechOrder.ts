import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { hashTextToUuid } from '@/core/app/hashTextToUuid';
import { queryClient, queryKeys } from '@/core/query';
import { getSoundPath } from '@/platform/audio';
import { ensureBalanceForSpeech } from './ensureBalanceForSpeech';

/**
 * An order for the audio of a voice message, which costs money. Repeated orders for the same
 * message, voice and text count as one order, so the user pays only once.
 */
interface SpeechOrder {
  messageId: string;
  voiceId: string;
  /** The text to speak. It never changes, because users cannot edit voice messages. */
  text: string;
  /**
   * The `jobId` that is stored in the message. It consists of the ids of the voice and of the job,
   * separated by a space.
   */
  storedJob?: string;
}

export interface GeneratedSpeech {
  /** The storage key of the uploaded file. */
  path: string;
  /** In seconds. */
  duration?: number;
}

type SpeechProgress =
  | { kind: 'notOrdered' }
  /** The server is generating the audio, which the user has paid for. */
  | { kind: 'ordered'; jobId: string }
  /** The server could not generate the audio, and has refunded the price. */
  | { kind: 'jobFailed' }
  | { kind: 'generated'; speech: GeneratedSpeech };

/**
 * Maps the id of each order (a paid request for audio) to its progress. Lost when the app closes.
 */
const progressByOrderId = new Map<string, SpeechProgress>();

const getOrderId = ({ messageId, voiceId, text }: SpeechOrder): string =>
  hashTextToUuid(`${messageId} ${voiceId} ${text}`);

function getSpeechProgress(order: SpeechOrder): SpeechProgress {
  const progress = progressByOrderId.get(getOrderId(order));
  if (progress) return progress;
  // After a restart of the app, continue the job whose id is stored in the message. Ignore the job
  // if the role has another voice now.
  const { storedJob, voiceId } = order;
  return storedJob?.startsWith(`${voiceId} `)
    ? { kind: 'ordered', jobId: storedJob.slice(voiceId.length + 1) }
    : { kind: 'notOrdered' };
}

/** Whether the latest job could not generate the audio. */
export const hasSpeechJobFailed = (order: SpeechOrder): boolean =>
  getSpeechProgress(order).kind === 'jobFailed';

/**
 * Orders the audio, which costs money, unless it is ordered already, and waits until it is
 * generated. Resolves to undefined if the user cannot pay. Rejects if a request or the job fails.
 *
 * `storeJob` must store its argument in the message, even if the argument is undefined. After a
 * restart, pass the stored value as `order.storedJob`.
 */
export async function orderSpeech(
  order: SpeechOrder,
  storeJob: (storedJob: string | undefined) => void,
): Promise<GeneratedSpeech | undefined> {
  const progress = getSpeechProgress(order);
  if (progress.kind === 'generated') return progress.speech;
  if (progress.kind !== 'ordered') {
    const hasBalance = await ensureBalanceForSpeech();
    if (!hasBalance) return undefined;
  }

  const orderId = getOrderId(order);
  const { data, duration } = await getAiAudioAsync(order.text, order.voiceId, {
    jobId: progress.kind === 'ordered' ? progress.jobId : undefined,
    // If the response to the order is lost, this key prevents a second charge. If the job has
    // failed, the server starts a new job for the same key.
    idempotencyKey: orderId,
    onJob(jobId) {
      progressByOrderId.set(orderId, jobId ? { kind: 'ordered', jobId } : { kind: 'jobFailed' });
      storeJob(jobId ? `${order.voiceId} ${jobId}` : undefined);
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  const speech = { path: getSoundPath(data), duration };
  progressByOrderId.set(orderId, { kind: 'generated', speech });
  return speech;
}
