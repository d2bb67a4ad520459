import type { VoiceMessageAction } from '@/model';

/**
 * What has already been ordered or generated for a voice message. A retry uses this data, so that
 * the user does not pay twice.
 */
interface SpeechProgress {
  /** Combines the voice's id and the text. If the key changes, new audio must be generated. */
  readonly speechKey: string;
  /**
   * The job that generates the audio. Also stored in the message, so that it is known after a
   * restart.
   */
  readonly jobId?: string;
  readonly audio?: GeneratedAudio;
}

export interface GeneratedAudio {
  /** The storage key of the uploaded file. */
  path: string;
  duration?: number;
}

const progressByMessageId = new Map<string, SpeechProgress>();

/** Returns the text that stores a job in its message: "voiceId jobId". */
export const formatStoredJob = (voiceId: string, jobId: string): string => `${voiceId} ${jobId}`;

/** Returns the id of the stored job, or undefined if the role has another voice now. */
const parseStoredJob = (storedJob = '', voiceId: string): string | undefined =>
  storedJob.startsWith(`${voiceId} `) ? storedJob.slice(voiceId.length + 1) : undefined;

/**
 * Returns the progress of earlier attempts to generate the audio of a message. Add each finished
 * step with `saveSpeechProgress`. After a restart of the app, only the job is known.
 */
export function getSpeechProgress(
  messageId: string,
  action: VoiceMessageAction,
  voiceId: string,
): SpeechProgress {
  const speechKey = `${voiceId} ${action.content}`;
  const known = progressByMessageId.get(messageId);
  if (known?.speechKey === speechKey) return known;
  // If there is progress, but for another text or voice, the stored job is outdated, so ignore it.
  const jobId = known ? undefined : parseStoredJob(action.jobId, voiceId);
  const progress: SpeechProgress = { speechKey, jobId };
  progressByMessageId.set(messageId, progress);
  return progress;
}

/** Saves a finished step, so that a retry does not pay for it again. */
export function saveSpeechProgress(
  messageId: string,
  step: { jobId: string | undefined } | { audio: GeneratedAudio },
): void {
  const progress = progressByMessageId.get(messageId);
  if (progress) progressByMessageId.set(messageId, { ...progress, ...step });
}

/** Call this when the audio is stored with the message. */
export const clearSpeechProgress = (messageId: string): boolean =>
  progressByMessageId.delete(messageId);
