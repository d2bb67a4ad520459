import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { getLoggableReason } from '@/ai/jobs/jobErrors';
import { sensorTrack } from '@/core/analytics';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAssets, type AssetsDetail } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact, RoleVoiceMessageContent } from '@/model';
import { downloadFile, getAudioPathname, getTtsPathName } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { hashTextToUuid } from '@/store/migration/hashTextToUuid';
import type { MessageContextValue } from '../MessageContext';
import {
  createSpeechJobKey,
  deleteSpeechGenerationProgress,
  getSpeechGenerationProgress,
  saveSpeechGenerationProgress,
  type GeneratedSpeechFile,
  type SpeechGenerationProgress,
} from './speechProgress';

/*
 * The audio of a voice message costs money, so no step may be paid twice. Each step stores its result
 * before the next one begins, and another attempt continues after the last stored result:
 *
 * 1. Order the audio. Stores the id of the job, in `speechProgress` and in the message. If the
 *    response is lost, the idempotency key prevents a second charge.
 * 2. Wait until the job has ended. Stores the path of the generated audio in `speechProgress`.
 * 3. Download the audio and store it in the message. This ends the progress.
 *
 * `speechProgress` is lost when the app closes. The message then still contains the job.
 */

export interface SpeechRequest {
  messageId: string;
  action: RoleVoiceMessageContent;
  contact?: Contact;
  /**
   * Stores fields of the voice message, such as the id of the job or the finished audio. Does nothing
   * if the user has signed out.
   */
  updateVoiceMessage: NonNullable<MessageContextValue['convertToAudio']>;
}

/**
 * The result of generating and storing the audio of a voice message:
 * - `stored`: the audio is stored with the message.
 * - `empty`: the message has no text.
 * - `noBalance`: the user's balance is too low. The user has seen a toast.
 * - `noVoice`: the role has no voice yet.
 * - `signedOut`: the user has signed out in the meantime, so nothing was stored.
 * - `failed`: a request has failed. A retry continues from the failed step, so the user does not
 *   pay twice.
 */
export type SpeechGenerationOutcome =
  'stored' | 'empty' | 'noBalance' | 'noVoice' | 'signedOut' | 'failed';

/**
 * The speech generations in flight, by message id. Prevents a second paid generation for the same
 * message.
 */
const speechAttemptsInFlight = new Map<string, Promise<SpeechGenerationOutcome>>();

/**
 * If the cached balance is not above this value, the app fetches the balance again before it
 * generates a voice message. A higher balance is sufficient, even if it is outdated. In Pirra, the
 * app's currency.
 */
const LOW_BALANCE_REFETCH_THRESHOLD = 2;

async function isBalanceEmpty(): Promise<boolean> {
  const queryKey = [queryKeys.assets];
  const cachedBalance = queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance ?? 0;
  if (cachedBalance > LOW_BALANCE_REFETCH_THRESHOLD) return false;
  const queryFn = () => getAssets(WITHOUT_ERROR_TOASTS);
  // If the balance cannot be fetched, continue anyway: the server refuses the job if the balance is
  // too low.
  const assets = await queryClient.fetchQuery({ queryKey, queryFn }).catch(() => undefined);
  return assets?.asset.balance === 0;
}

/**
 * Stores the id of the server's job that generates the audio. After a restart, the app then waits
 * for the same job, and the user does not pay for a second one.
 */
async function storeSpeechJob(
  { messageId, action, updateVoiceMessage }: SpeechRequest,
  speechJobKey: string | undefined,
): Promise<void> {
  try {
    await updateVoiceMessage(messageId, { content: action.content, jobId: speechJobKey });
  } catch (error) {
    logger.warning('Failed to store the job of a voice message', (error as Error).name);
  }
}

/**
 * Orders the audio, which costs the user money, and waits until it is generated. If an earlier
 * attempt has ordered it already, only waits.
 */
async function generateSpeechOnServer(
  request: SpeechRequest,
  voiceId: string,
  progress: SpeechGenerationProgress,
): Promise<GeneratedSpeechFile> {
  const { messageId, action } = request;
  const { data, duration } = await getAiAudioAsync(action.content, voiceId, {
    jobId: progress.jobId,
    idempotencyKey: hashTextToUuid(`${messageId} ${progress.speechKey}`),
    // Called with the id of the speech job as soon as the job is ordered, and with undefined if the
    // job has failed.
    onJob: (jobId) => {
      saveSpeechGenerationProgress(messageId, { jobId });
      // Do not wait. Changes of a message are stored in the order of the calls, so this change cannot
      // overwrite the finished audio.
      void storeSpeechJob(request, jobId && createSpeechJobKey(voiceId, jobId));
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  const audio = { path: getAudioPathname(data), duration };
  saveSpeechGenerationProgress(messageId, { audio });
  return audio;
}

/**
 * Returns the audio of the message. Reuses the audio of an earlier attempt, because generating
 * audio costs money.
 */
async function generateSpeechIfMissing(
  request: SpeechRequest,
  voiceId: string,
): Promise<GeneratedSpeechFile> {
  const { messageId, action } = request;
  if (action.remoteUrl) return { path: action.remoteUrl, duration: action.duration };
  const progress = getSpeechGenerationProgress(messageId, action, voiceId);
  return progress.audio ?? generateSpeechOnServer(request, voiceId, progress);
}

/** Stores the finished audio in the message. `url` is the downloaded file. */
async function storeSpeechInMessage(
  { messageId, action, updateVoiceMessage }: SpeechRequest,
  audio: GeneratedSpeechFile,
  url: string,
): Promise<void> {
  await updateVoiceMessage(messageId, {
    content: action.content,
    url,
    remoteUrl: audio.path,
    convertedAt: Date.now(),
    duration: audio.duration,
    jobId: undefined,
  });
  deleteSpeechGenerationProgress(messageId);
}

/**
 * Makes one attempt to convert the message to speech. Skips the steps that an earlier attempt has
 * completed.
 */
async function tryToGenerateSpeech(request: SpeechRequest): Promise<SpeechGenerationOutcome> {
  const { messageId, action, contact } = request;
  const signal = getSessionSignal();
  if (!action.content.trim()) return 'empty';
  const cannotPay = await isBalanceEmpty();
  if (signal.aborted) return 'signedOut';
  if (cannotPay) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
    return 'noBalance';
  }
  const voiceId = contact?.voice?.voiceId;
  if (!voiceId) return 'noVoice';
  try {
    const audio = await generateSpeechIfMissing(request, voiceId);
    const url = await downloadFile(getTtsPathName(audio.path));
    if (signal.aborted) return 'signedOut';
    if (!url) throw new Error('download file failed');
    await storeSpeechInMessage(request, audio, url);
    return 'stored';
  } catch (error) {
    const reason = getLoggableReason(error);
    logger.warning('Failed to speak a message', reason);
    sensorTrack.track('text_to_voice_failed', {
      content_info: { id: messageId, content: reason, type: 'MESSAGE' },
    });
    return 'failed';
  }
}

/**
 * Generates the audio of a role's voice message, and stores it with the message. Each message row
 * calls this when it mounts, so simultaneous calls for the same message share one attempt. Never
 * rejects: returns the outcome instead.
 */
export function generateMessageSpeech(request: SpeechRequest): Promise<SpeechGenerationOutcome> {
  const { messageId } = request;
  const inFlight = speechAttemptsInFlight.get(messageId);
  if (inFlight) return inFlight;
  const attempt = tryToGenerateSpeech(request).finally(() =>
    speechAttemptsInFlight.delete(messageId),
  );
  speechAttemptsInFlight.set(messageId, attempt);
  return attempt;
}
