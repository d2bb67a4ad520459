import type { VoiceMessageAction } from '@/model';

/**
 * What has already been ordered or generated for a voice message. A retry uses this data, so that
 * the user does not pay twice.
 */
export interface SpeechProgress {
  /** Combines the voice's id and the text. If the key changes, new audio must be generated. */
  readonly speechKey: string;
  /**
   * Id of the job that generates the audio on the server. The message also stores this id, so that
   * the app knows the job after a restart.
   */
  readonly jobId?: string;
  readonly audio?: GeneratedSpeechFile;
}

export interface GeneratedSpeechFile {
  /** The storage key of the uploaded file. */
  path: string;
  duration?: number;
}

const progressByMessageId = new Map<string, SpeechProgress>();

/** Combines the ids of a voice and of a speech job into the text that is stored in the message. */
export const joinVoiceAndJobIds = (voiceId: string, jobId: string): string => `${voiceId} ${jobId}`;

/**
 * Returns the id of the speech job that is stored in a message. Returns undefined if the job was
 * ordered for another voice than the role's current one.
 */
const getJobIdForVoice = (storedJob = '', voiceId: string): string | undefined =>
  storedJob.startsWith(`${voiceId} `) ? storedJob.slice(voiceId.length + 1) : undefined;

/**
 * Returns the progress of earlier attempts to generate the audio of a message. After a restart of
 * the app, only the speech job is known, because its id is stored in the message.
 */
export function getSpeechProgress(
  messageId: string,
  action: VoiceMessageAction,
  voiceId: string,
): SpeechProgress {
  const speechKey = `${voiceId} ${action.content}`;
  const known = progressByMessageId.get(messageId);
  if (known?.speechKey === speechKey) return known;
  // The saved progress is for another text or voice. The job that is stored in the message is then
  // outdated, too, so ignore it.
  const jobId = known ? undefined : getJobIdForVoice(action.jobId, voiceId);
  const progress: SpeechProgress = { speechKey, jobId };
  progressByMessageId.set(messageId, progress);
  return progress;
}

/** Saves a finished step, so that a retry does not pay for it again. */
export function saveSpeechProgress(
  messageId: string,
  step: { jobId: string | undefined } | { audio: GeneratedSpeechFile },
): void {
  const progress = progressByMessageId.get(messageId);
  if (progress) progressByMessageId.set(messageId, { ...progress, ...step });
}

/** Discards the progress. Call this when the audio is stored with the message. */
export const clearSpeechProgress = (messageId: string): boolean =>
  progressByMessageId.delete(messageId);
