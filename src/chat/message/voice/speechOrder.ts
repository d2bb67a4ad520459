import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { logger } from '@/core/diagnostics';
import { queryClient, queryKeys } from '@/core/query';
import type { RoleVoiceMessageContent } from '@/model';
import { getAudioPathname } from '@/platform/audio';
import { hashTextToUuid } from '@/store/migration/hashTextToUuid';
import type { MessageContextValue } from '../MessageContext';

/*
 * The audio of a voice message costs money, so the app remembers what it has ordered. A retry
 * continues there instead of paying again. The progress is lost when the app closes. The message
 * then still contains the id of its job.
 */

/** A voice message whose audio is missing. */
export interface SpeechGenerationRequest {
  messageId: string;
  action: RoleVoiceMessageContent;
  voiceId: string;
  /** Stores fields of the voice message. Does nothing if the user has signed out. */
  updateVoiceMessage: NonNullable<MessageContextValue['convertToAudio']>;
}

export interface GeneratedSpeech {
  /** The storage key of the uploaded file. */
  path: string;
  /** In seconds. */
  duration?: number;
}

export type SpeechProgress =
  | { kind: 'notOrdered' }
  /** The server is generating the audio. */
  | { kind: 'ordered'; jobId: string }
  /** The server could not generate the audio, so it must be ordered again. */
  | { kind: 'jobFailed' }
  | { kind: 'generated'; speech: GeneratedSpeech };

/**
 * How far the audio generation for each message has got, by message id. `speechKey` consists of the
 * voice and the text. If one of them has changed, the progress is ignored, and new audio is
 * generated.
 */
const progressByMessageId = new Map<string, { speechKey: string; progress: SpeechProgress }>();

const getSpeechKey = ({ voiceId, action }: SpeechGenerationRequest): string =>
  `${voiceId} ${action.content}`;

const setSpeechProgress = (order: SpeechGenerationRequest, progress: SpeechProgress) =>
  progressByMessageId.set(order.messageId, { speechKey: getSpeechKey(order), progress });

/**
 * Call this when the audio is stored with the message. The progress is then no longer needed, since
 * the app will not request the audio again.
 */
export const deleteSpeechProgress = (messageId: string): boolean =>
  progressByMessageId.delete(messageId);

/** Returns how far earlier attempts to generate the message's audio got. */
export function getSpeechProgress(order: SpeechGenerationRequest): SpeechProgress {
  const known = progressByMessageId.get(order.messageId);
  if (known) {
    return known.speechKey === getSpeechKey(order) ? known.progress : { kind: 'notOrdered' };
  }
  // After a restart of the app, continue with the job whose id is stored in the message, unless the
  // role's voice has changed.
  const voicePrefix = `${order.voiceId} `;
  const { jobId } = order.action;
  return jobId?.startsWith(voicePrefix)
    ? { kind: 'ordered', jobId: jobId.slice(voicePrefix.length) }
    : { kind: 'notOrdered' };
}

/**
 * Stores the job's id in the message, together with the id of the voice that the job uses. If
 * `jobId` is undefined, removes both ids from the message.
 */
async function storeSpeechJob(
  order: SpeechGenerationRequest,
  jobId: string | undefined,
): Promise<void> {
  const { messageId, action, voiceId, updateVoiceMessage } = order;
  try {
    await updateVoiceMessage(messageId, {
      content: action.content,
      jobId: jobId && `${voiceId} ${jobId}`,
    });
  } catch (error) {
    logger.warning('Failed to store the job of a voice message', (error as Error).name);
  }
}

/**
 * Requests the audio, which costs the user money, and waits until it is generated. If an earlier
 * attempt has already requested the audio, only waits.
 */
export async function generateSpeechOnServer(
  order: SpeechGenerationRequest,
): Promise<GeneratedSpeech> {
  const progress = getSpeechProgress(order);
  const { data, duration } = await getAiAudioAsync(order.action.content, order.voiceId, {
    jobId: progress.kind === 'ordered' ? progress.jobId : undefined,
    // If the response to the order is lost, this key prevents a second charge.
    idempotencyKey: hashTextToUuid(`${order.messageId} ${getSpeechKey(order)}`),
    onJob(jobId) {
      setSpeechProgress(order, jobId ? { kind: 'ordered', jobId } : { kind: 'jobFailed' });
      // Do not wait. Changes to a message are stored in the order in which they were made, so this
      // change cannot overwrite the finished audio.
      void storeSpeechJob(order, jobId);
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  const speech = { path: getAudioPathname(data), duration };
  setSpeechProgress(order, { kind: 'generated', speech });
  return speech;
}
