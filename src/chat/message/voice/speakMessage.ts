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

export interface SpeechRequest {
  messageId: string;
  action: VoiceMessageAction;
  contact?: Contact;
  /** Stores changed fields of the voice message. */
  convertToAudio: NonNullable<MessageContextValue['convertToAudio']>;
}

/**
 * The result of an attempt to generate the audio:
 * - `stored`: the audio is stored with the message.
 * - `empty`: the message has no text.
 * - `noBalance`: the user's balance is too low. The user has seen a toast.
 * - `noVoice`: the role has no voice yet.
 * - `failed`: a request has failed. A retry continues from the failed step, so the user does not pay
 *   twice.
 */
export type SpeechOutcome = 'stored' | 'empty' | 'noBalance' | 'noVoice' | 'failed';

interface GeneratedAudio {
  /** The storage key of the uploaded file. */
  path: string;
  duration?: number;
}

/**
 * What has already been ordered or generated for a message. A retry uses this data, so that the
 * user does not pay twice.
 */
interface SpeechProgress {
  /** Combines the voice's id and the text. If the key changes, new audio must be generated. */
  speechKey: string;
  jobId?: string;
  audio?: GeneratedAudio;
}

const progressByMessageId = new Map<string, SpeechProgress>();
const attemptsInFlight = new Map<string, Promise<SpeechOutcome>>();

/**
 * A balance in Pirra. If the cached balance is higher, skip the balance request: even if the cache
 * is outdated, the balance covers a voice message.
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
 * Returns the id of the stored job, or undefined if the role has another voice now. Messages store
 * the job in the format "voiceId jobId".
 */
const parseStoredJobId = (storedJob = '', voiceId: string): string | undefined =>
  storedJob.startsWith(`${voiceId} `) ? storedJob.slice(voiceId.length + 1) : undefined;

/**
 * Returns the progress of earlier attempts to generate the audio of this message. After a restart
 * of the app, only the id of the job is known, which is stored in the message.
 */
function getProgress(
  { messageId, action }: SpeechRequest,
  voiceId: string,
  speechKey: string,
): SpeechProgress {
  const known = progressByMessageId.get(messageId);
  if (!known) return { speechKey, jobId: parseStoredJobId(action.jobId, voiceId) };
  return known.speechKey === speechKey ? known : { speechKey };
}

/**
 * Generates the audio, which costs the user money. If an earlier attempt has already generated the
 * audio, returns that result.
 */
async function generateAudio(request: SpeechRequest, voiceId: string): Promise<GeneratedAudio> {
  const { messageId, action, convertToAudio } = request;
  const text = action.content;
  const speechKey = `${voiceId} ${text}`;
  const progress = getProgress(request, voiceId, speechKey);
  if (progress.audio) return progress.audio;
  progressByMessageId.set(messageId, progress);

  const { data, duration } = await getAiAudioAsync(text, voiceId, {
    jobId: progress.jobId,
    idempotencyKey: createStableId(`${messageId} ${speechKey}`),
    // Store the job's id immediately. If the app closes before the job ends, the next attempt waits
    // for this job, so the user does not pay twice.
    onJob: (jobId) => {
      progress.jobId = jobId;
      void convertToAudio(messageId, { content: text, jobId: jobId && `${voiceId} ${jobId}` });
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  progress.audio = { path: getAudioPathname(data), duration };
  return progress.audio;
}

/** Generates and downloads the audio if necessary, and stores it with the message. */
async function storeAudio(request: SpeechRequest, voiceId: string): Promise<void> {
  const { messageId, action, convertToAudio } = request;
  const { content, remoteUrl, duration } = action;
  const signal = getSessionSignal();
  const audio = remoteUrl ? { path: remoteUrl, duration } : await generateAudio(request, voiceId);
  const url = await downloadFile(getTtsPathName(audio.path));
  if (signal.aborted) return;
  if (!url) throw new Error('download file failed');
  await convertToAudio(messageId, {
    content,
    url,
    remoteUrl: audio.path,
    convertedAt: Date.now(),
    duration: audio.duration,
    jobId: undefined,
  });
  progressByMessageId.delete(messageId);
}

async function attemptSpeech(request: SpeechRequest): Promise<SpeechOutcome> {
  const { messageId, action, contact } = request;
  if (!action.content.trim()) return 'empty';
  const cannotPay = await isBalanceEmpty();
  if (cannotPay) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
    return 'noBalance';
  }
  const voiceId = contact?.voice?.voiceId;
  if (!voiceId) return 'noVoice';
  try {
    await storeAudio(request, voiceId);
    return 'stored';
  } catch (error) {
    // Log only the name of the error, because its message may quote the chat.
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
export function speakMessage(request: SpeechRequest): Promise<SpeechOutcome> {
  const { messageId } = request;
  const inFlight = attemptsInFlight.get(messageId);
  if (inFlight) return inFlight;
  const attempt = attemptSpeech(request).finally(() => attemptsInFlight.delete(messageId));
  attemptsInFlight.set(messageId, attempt);
  return attempt;
}
