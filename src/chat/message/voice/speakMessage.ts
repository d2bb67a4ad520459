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
import { stableId } from '@/store/migration/stableId';
import type { MessageContextValue } from '../MessageContext';

export interface SpeechRequest {
  messageId: string;
  action: VoiceMessageAction;
  contact?: Contact;
  convertToAudio: NonNullable<MessageContextValue['convertToAudio']>;
}

interface Sound {
  path: string;
  duration?: number;
}

/** What was done for some words and paid for, so that the next try does only the rest. */
interface Progress {
  /** The voice and what it says. */
  words: string;
  jobId?: string;
  sound?: Sound;
}

const progress = new Map<string, Progress>();
const running = new Map<string, Promise<boolean>>();

/** A balance above this lasts for a message, however old the number is. */
const COMFORTABLE_BALANCE = 2;

async function isBalanceSpent(): Promise<boolean> {
  const queryKey = [queryKeys.assets];
  const known = queryClient.getQueryData<AssetsDetail>(queryKey)?.asset.balance ?? 0;
  if (known > COMFORTABLE_BALANCE) return false;
  const queryFn = () => getAssets(WITHOUT_ERROR_TOASTS);
  // Where nobody knows it, the server decides.
  const fresh = await queryClient.fetchQuery({ queryKey, queryFn }).catch(() => undefined);
  return fresh?.asset.balance === 0;
}

/** A message notes its job after the voice that it was ordered in: the role may get another one. */
const findJob = (note = '', voiceId: string): string | undefined =>
  note.startsWith(`${voiceId} `) ? note.slice(voiceId.length + 1) : undefined;

async function makeSound(request: SpeechRequest, voiceId: string): Promise<Sound> {
  const { messageId, action, convertToAudio } = request;
  const text = action.content;
  const words = `${voiceId} ${text}`;
  // After a reload the message itself knows of its job.
  const known = progress.get(messageId) ?? { words, jobId: findJob(action.jobId, voiceId) };
  const done: Progress = known.words === words ? known : { words };
  if (done.sound) return done.sound;
  progress.set(messageId, done);
  const { data, duration } = await getAiAudioAsync(text, voiceId, {
    jobId: done.jobId,
    idempotencyKey: stableId(`${messageId} ${words}`),
    onJob: (jobId) => {
      done.jobId = jobId;
      void convertToAudio(messageId, { content: text, jobId: jobId && `${voiceId} ${jobId}` });
    },
  });
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  done.sound = { path: getAudioPathname(data), duration };
  return done.sound;
}

async function giveVoice(request: SpeechRequest, voiceId: string): Promise<void> {
  const { messageId, action, convertToAudio } = request;
  const { content, remoteUrl, duration } = action;
  const signal = getSessionSignal();
  const sound = remoteUrl ? { path: remoteUrl, duration } : await makeSound(request, voiceId);
  const url = await downloadFile(getTtsPathName(sound.path));
  if (signal.aborted) return;
  if (!url) throw new Error('download file failed');
  await convertToAudio(messageId, {
    content,
    url,
    remoteUrl: sound.path,
    convertedAt: Date.now(),
    duration: sound.duration,
    jobId: undefined,
  });
  progress.delete(messageId);
}

async function run(request: SpeechRequest): Promise<boolean> {
  const { messageId, action, contact } = request;
  if (!action.content.trim()) return true;
  if (await isBalanceSpent()) {
    toast.error(i18n.t('Pirra余额不足'), { id: 'no-pirra-balance' });
    return true;
  }
  const voiceId = contact?.voice?.voiceId;
  if (!voiceId) return false;
  try {
    await giveVoice(request, voiceId);
    return true;
  } catch (error) {
    const reason = error instanceof Error ? error.message : '';
    // The reason may quote the role.
    logger.warning('Failed to speak a message', error instanceof Error ? error.name : '');
    sensorTrack.track('text_to_voice_failed', {
      content_info: { id: messageId, content: reason, type: 'MESSAGE' },
    });
    return false;
  }
}

/**
 * Has a role say a message, and stores the sound with it. However often a row asks while it comes
 * and goes, it happens once. False when something went wrong that another try may mend.
 */
export function speakMessage(request: SpeechRequest): Promise<boolean> {
  const { messageId } = request;
  const known = running.get(messageId);
  if (known) return known;
  const speech = run(request).finally(() => running.delete(messageId));
  running.set(messageId, speech);
  return speech;
}
