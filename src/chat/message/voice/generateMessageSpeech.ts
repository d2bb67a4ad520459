import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { sensorTrack } from '@/core/analytics';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAssets, type AssetsDetail } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact, VoiceMessageAction } from '@/model';
import { downloadFile, getAudioPathname, getTtsPathName } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { createStableId } from '@/store/migration/createStableId';
import type { MessageContextValue } from '../MessageContext';
import {
  clearSpeechProgress,
  formatSpeechJob,
  getSpeechProgress,
  saveSpeechProgress,
  type GeneratedAudio,
} from './speechProgress';

export interface SpeechRequest {
  messageId: string;
  action: VoiceMessageAction;
  contact?: Contact;
  /**
   * Here only used to store changed fields of a voice message, such as the id of the job or the
   * finished audio.
   */
  convertToAudio: NonNullable<MessageContextValue['convertToAudio']>;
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
export type SpeechOutcome = 'stored' | 'empty' | 'noBalance' | 'noVoice' | 'signedOut' | 'failed';

const speechGenerationsInFlight = new Map<string, Promise<SpeechOutcome>>();

/**
 * If the cached balance is higher than this, it is not fetched again. Even if it is outdated, it
 * covers a voice message. In Pirra (the app's currency).
 */
const SAFE_CACHED_BALANCE = 2;

async function isBalanceEmpty(): Promise<boolean> {
  const queryKey = [queryKeys.assets];
  const cachedBalance = queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance ?? 0;
  if (cachedBalance > SAFE_CACHED_BALANCE) return false;
  const queryFn = () => getAssets(WITHOUT_ERROR_TOASTS);
  // If the balance cannot be fetched, continue anyway: the server refuses the job if the balance is
  // too low.
  const assets = await queryClient.fetchQuery({ queryKey, queryFn }).catch(() => undefined);
  return assets?.asset.balance === 0;
}

/**
 * Stores the id of a job in its message. If the app closes before the job ends, the next attempt
 * waits for this job, so the user does not pay twice. Never rejects.
 */
async function storeSpeechJob(
  { messageId, action, convertToAudio }: SpeechRequest,
  storedJob: string | undefined,
): Promise<void> {
  try {
    await convertToAudio(messageId, { content: action.content, jobId: storedJob });
  } catch (error) {
    logger.warning('Failed to store the job of a voice message', (error as Error).name);
  }
}

/**
 * Generates the audio, which costs the user money. If an earlier attempt has already generated the
 * audio, returns that result.
 */
async function generateAudio(request: SpeechRequest, voiceId: string): Promise<GeneratedAudio> {
  const { messageId, action } = request;
  const progress = getSpeechProgress(messageId, action, voiceId);
  if (progress.audio) return progress.audio;

  const { data, duration } = await getAiAudioAsync(action.content, voiceId, {
    jobId: progress.jobId,
    idempotencyKey: createStableId(`${messageId} ${progress.speechKey}`),
    // Called with the id of the speech job as soon as the job is ordered, and with undefined if the
    // job has failed.
    onJob: (jobId) => {
      saveSpeechProgress(messageId, { jobId });
      void storeSpeechJob(request, jobId && formatSpeechJob(voiceId, jobId));
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  const audio = { path: getAudioPathname(data), duration };
  saveSpeechProgress(messageId, { audio });
  return audio;
}

/** Generates and downloads the audio if necessary, and stores it with the message. */
async function storeAudio(
  request: SpeechRequest,
  voiceId: string,
  signal: AbortSignal,
): Promise<SpeechOutcome> {
  const { messageId, action, convertToAudio } = request;
  const { content, remoteUrl, duration } = action;
  const audio = remoteUrl ? { path: remoteUrl, duration } : await generateAudio(request, voiceId);
  const url = await downloadFile(getTtsPathName(audio.path));
  if (signal.aborted) return 'signedOut';
  if (!url) throw new Error('download file failed');
  await convertToAudio(messageId, {
    content,
    url,
    remoteUrl: audio.path,
    convertedAt: Date.now(),
    duration: audio.duration,
    jobId: undefined,
  });
  clearSpeechProgress(messageId);
  return 'stored';
}

async function generateSpeech(request: SpeechRequest): Promise<SpeechOutcome> {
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
    return await storeAudio(request, voiceId, signal);
  } catch (error) {
    // The message of the error may quote the chat, so keep it out of the log. Only the analytics
    // event contains it, as the reason for the failure.
    logger.warning('Failed to speak a message', error instanceof Error ? error.name : '');
    const reason = error instanceof Error ? error.message : '';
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
export function generateMessageSpeech(request: SpeechRequest): Promise<SpeechOutcome> {
  const { messageId } = request;
  const inFlight = speechGenerationsInFlight.get(messageId);
  if (inFlight) return inFlight;
  const attempt = generateSpeech(request).finally(() =>
    speechGenerationsInFlight.delete(messageId),
  );
  speechGenerationsInFlight.set(messageId, attempt);
  return attempt;
}
