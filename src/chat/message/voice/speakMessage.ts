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
 * - `stored`: the message has its audio.
 * - `empty`: the message has no text.
 * - `noBalance`: the balance is too low, and the user has seen a toast about that.
 * - `noVoice`: the role has no voice yet.
 * - `failed`: a request failed. The next attempt continues where this one has stopped, without
 *   paying again.
 */
export type SpeechOutcome = 'stored' | 'empty' | 'noBalance' | 'noVoice' | 'failed';

interface GeneratedAudio {
  /** The key of the uploaded file in the storage. */
  path: string;
  duration?: number;
}

/**
 * What has been ordered or generated for a message so far. A retry continues from there, so that
 * the user does not pay again.
 */
interface SpeechProgress {
  /** Contains the voice's id and the text. If either changes, new audio must be generated. */
  speechKey: string;
  jobId?: string;
  audio?: GeneratedAudio;
}

const progressByMessageId = new Map<string, SpeechProgress>();
const attemptsInFlight = new Map<string, Promise<SpeechOutcome>>();

/**
 * The cached balance may be outdated. Above this value, in Pirra, it certainly covers a voice
 * message.
 */
const SAFE_CACHED_BALANCE = 2;

async function isBalanceEmpty(): Promise<boolean> {
  const queryKey = [queryKeys.assets];
  const cachedBalance = queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance ?? 0;
  if (cachedBalance > SAFE_CACHED_BALANCE) return false;
  const queryFn = () => getAssets(WITHOUT_ERROR_TOASTS);
  // If the balance cannot be fetched, continue: the server refuses the job if the balance is too
  // low.
  const assets = await queryClient.fetchQuery({ queryKey, queryFn }).catch(() => undefined);
  return assets?.asset.balance === 0;
}

/**
 * Returns the job's id from a message, where it is stored as "voiceId jobId". Returns undefined if
 * the role has another voice now.
 */
const parseStoredJobId = (storedJob = '', voiceId: string): string | undefined =>
  storedJob.startsWith(`${voiceId} `) ? storedJob.slice(voiceId.length + 1) : undefined;

/**
 * Returns the progress of earlier attempts: from memory, or after a restart of the app from the job
 * that is stored in the message.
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
 * Generates the audio, which costs money. If an earlier attempt has generated it, returns that
 * result.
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
    // Store the job's id at once. If the app closes meanwhile, the next attempt waits for this job
    // and does not pay again.
    onJob: (jobId) => {
      progress.jobId = jobId;
      void convertToAudio(messageId, { content: text, jobId: jobId && `${voiceId} ${jobId}` });
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  progress.audio = { path: getAudioPathname(data), duration };
  return progress.audio;
}

/** Generates the audio if necessary, downloads it, and stores it with the message. */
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
    // Log only the name of the error, since its message may quote the chat.
    logger.warning('Failed to speak a message', error instanceof Error ? error.name : '');
    const reason = error instanceof Error ? error.message : '';
    sensorTrack.track('text_to_voice_failed', {
      content_info: { id: messageId, content: reason, type: 'MESSAGE' },
    });
    return 'failed';
  }
}

/**
 * Generates the audio of a role's voice message, and stores it with the message. Rows call this
 * each time they mount, so calls for the same message share one attempt. Never rejects: see
 * `SpeechOutcome`.
 */
export function speakMessage(request: SpeechRequest): Promise<SpeechOutcome> {
  const { messageId } = request;
  const inFlight = attemptsInFlight.get(messageId);
  if (inFlight) return inFlight;
  const attempt = attemptSpeech(request).finally(() => attemptsInFlight.delete(messageId));
  attemptsInFlight.set(messageId, attempt);
  return attempt;
}
