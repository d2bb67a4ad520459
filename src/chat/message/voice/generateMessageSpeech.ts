import { getLoggableReason } from '@/ai/jobs/jobErrors';
import { sensorTrack } from '@/core/analytics';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getAssets, type AssetsDetail } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { downloadFile, getTtsPathName } from '@/platform/audio';
import { toast } from '@/platform/toast';
import {
  deleteSpeechProgress,
  generateSpeechOnServer,
  getSpeechProgress,
  type GeneratedSpeech,
  type SpeechGenerationRequest,
} from './speechOrder';

export interface SpeechRequest extends Omit<SpeechGenerationRequest, 'voiceId'> {
  contact?: Contact;
  /**
   * Whether the user has pressed "retry". Otherwise, a failed job is not repeated until the app
   * restarts.
   */
  isRetry: boolean;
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

type SpeechResult =
  | { kind: 'generated'; speech: GeneratedSpeech }
  | { kind: Exclude<SpeechGenerationOutcome, 'stored'> };

/**
 * The speech generations in flight, by message id. Prevents a second paid generation for the same
 * message.
 */
const speechAttemptsInFlight = new Map<string, Promise<SpeechGenerationOutcome>>();

/**
 * A balance in Pirra, the app's currency. If the cached balance is not above this value, the app
 * fetches the balance again before it generates a voice message. A higher balance is sufficient,
 * even if it is outdated.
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

/** Returns the audio that is already paid for, or generates new audio. */
async function getOrGenerateSpeech(
  { contact, isRetry, ...message }: SpeechRequest,
  signal: AbortSignal,
): Promise<SpeechResult> {
  const { content, remoteUrl, duration } = message.action;
  if (!content.trim()) return { kind: 'empty' };
  if (remoteUrl) return { kind: 'generated', speech: { path: remoteUrl, duration } };
  const voiceId = contact?.voice?.voiceId;
  if (!voiceId) return { kind: 'noVoice' };

  const order = { ...message, voiceId };
  const progress = getSpeechProgress(order);
  if (progress.kind === 'generated') return progress;
  if (progress.kind === 'jobFailed' && !isRetry) return { kind: 'failed' };
  if (progress.kind !== 'ordered') {
    const cannotPay = await isBalanceEmpty();
    if (signal.aborted) return { kind: 'signedOut' };
    if (cannotPay) {
      toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
      return { kind: 'noBalance' };
    }
  }
  return { kind: 'generated', speech: await generateSpeechOnServer(order) };
}

/** Makes one attempt to generate, download and store the audio. Never rejects. */
async function tryToGenerateSpeech(request: SpeechRequest): Promise<SpeechGenerationOutcome> {
  const { messageId, action, updateVoiceMessage } = request;
  const signal = getSessionSignal();
  try {
    const result = await getOrGenerateSpeech(request, signal);
    if (result.kind !== 'generated') return result.kind;
    const { path, duration } = result.speech;
    const url = await downloadFile(getTtsPathName(path));
    if (signal.aborted) return 'signedOut';
    if (!url) throw new Error('download file failed');
    await updateVoiceMessage(messageId, {
      content: action.content,
      url,
      remoteUrl: path,
      convertedAt: Date.now(),
      duration,
      jobId: undefined,
    });
    deleteSpeechProgress(messageId);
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
