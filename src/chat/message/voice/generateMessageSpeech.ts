import { getLoggableReason } from '@/ai/jobs/jobErrors';
import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { Contact, RoleVoiceMessageContent } from '@/model';
import { downloadSound, getSpeechPath } from '@/platform/audio';
import type { MessageContextValue } from '../MessageContext';
import { hasSpeechJobFailed, orderSpeech, type GeneratedSpeech } from './speechOrder';

/** A role's voice message whose audio is missing on this device. */
export interface SpeechRequest {
  messageId: string;
  action: RoleVoiceMessageContent;
  /** The role that has sent the message. */
  contact?: Contact;
  /** Stores the given fields in the voice message. */
  updateVoiceMessage: NonNullable<MessageContextValue['convertToAudio']>;
  /**
   * Whether the user has pressed "retry". Otherwise, a failed job is not repeated until the app
   * restarts.
   */
  isRetry: boolean;
}

/**
 * After `failed`, the user can retry, and pays only once for the audio. `skipped` is no error: for
 * example, the message has no text, or the user cannot pay.
 */
export type VoiceAudioOutcome = 'stored' | 'failed' | 'skipped';

/** The keys are message ids. */
const attemptsInFlight = new Map<string, Promise<VoiceAudioOutcome>>();

/**
 * Downloads the audio of a role's voice message. If there is no audio yet, generates it first,
 * which costs money. Never rejects.
 */
export function generateMessageSpeech(request: SpeechRequest): Promise<VoiceAudioOutcome> {
  const { messageId } = request;
  const inFlight = attemptsInFlight.get(messageId);
  if (inFlight) return inFlight;
  const attempt = generateAndStoreSpeech(request)
    .catch((error: unknown): VoiceAudioOutcome => {
      reportFailure(messageId, error);
      return 'failed';
    })
    .finally(() => attemptsInFlight.delete(messageId));
  attemptsInFlight.set(messageId, attempt);
  return attempt;
}

function reportFailure(messageId: string, error: unknown): void {
  const reason = getLoggableReason(error);
  logger.warning('Failed to speak a message', reason);
  sensorTrack.track('text_to_voice_failed', {
    content_info: { id: messageId, content: reason, type: 'MESSAGE' },
  });
}

async function generateAndStoreSpeech(request: SpeechRequest): Promise<VoiceAudioOutcome> {
  const signal = getSessionSignal();
  const { messageId, action, contact, isRetry } = request;
  const { content: text, remoteUrl, duration, jobId: storedJob } = action;
  if (!text.trim()) return 'skipped';
  if (remoteUrl) return downloadAndStoreSpeech(request, { path: remoteUrl, duration }, signal);

  const voiceId = contact?.voice?.voiceId;
  // If the role has no voice, return "failed" to show the retry button. The button then lets the
  // user choose a voice.
  if (!voiceId) return 'failed';
  const order = { messageId, voiceId, text, storedJob };
  if (hasSpeechJobFailed(order) && !isRetry) return 'failed';
  const speech = await orderSpeech(order, (jobToStore) => void storeJob(request, jobToStore));
  return speech ? downloadAndStoreSpeech(request, speech, signal) : 'skipped';
}

const updateMessage = (
  { messageId, action, updateVoiceMessage }: SpeechRequest,
  fields: Partial<RoleVoiceMessageContent>,
): Promise<void> => updateVoiceMessage(messageId, { content: action.content, ...fields });

/**
 * Stores the id of a paid job in the message, so that a restart does not lose the audio. If `jobId`
 * is undefined, removes the id of a failed job. Callers need not wait, because changes to a message
 * are stored in the order of the calls. Never rejects.
 */
async function storeJob(request: SpeechRequest, jobId: string | undefined): Promise<void> {
  try {
    await updateMessage(request, { jobId });
  } catch (error) {
    logger.warning('Failed to store the job of a voice message', (error as Error).name);
  }
}

async function downloadAndStoreSpeech(
  request: SpeechRequest,
  { path, duration }: GeneratedSpeech,
  signal: AbortSignal,
): Promise<VoiceAudioOutcome> {
  const url = await downloadSound(getSpeechPath(path));
  if (signal.aborted) return 'skipped';
  if (!url) throw new Error('download file failed');
  await updateMessage(request, {
    url,
    remoteUrl: path,
    convertedAt: Date.now(),
    duration,
    jobId: undefined,
  });
  return 'stored';
}
