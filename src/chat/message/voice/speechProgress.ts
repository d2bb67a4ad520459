import type { RoleVoiceMessageContent } from '@/model';

/**
 * What has already been ordered or generated for a voice message. A retry uses this data, so that
 * the user does not pay twice.
 */
export interface SpeechGenerationProgress {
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

const progressByMessageId = new Map<string, SpeechGenerationProgress>();

/**
 * Returns the text that a message stores about its speech job, so that a retry does not pay for
 * another job. The voice's id is included, because a new voice needs a new job.
 */
export const createSpeechJobKey = (voiceId: string, jobId: string): string => `${voiceId} ${jobId}`;

/**
 * Returns the id of the speech job that is stored in a message. Returns undefined if the role has
 * another voice now, because a new voice needs a new job.
 */
const getJobIdIfVoiceUnchanged = (speechJobKey = '', voiceId: string): string | undefined =>
  speechJobKey.startsWith(`${voiceId} `) ? speechJobKey.slice(voiceId.length + 1) : undefined;

/**
 * Returns how far the audio of a message has been generated, so that a retry continues there and
 * the user does not pay twice. After a restart, only the id of the generation job is known, because
 * the message contains this id.
 */
export function getSpeechGenerationProgress(
  messageId: string,
  action: RoleVoiceMessageContent,
  voiceId: string,
): SpeechGenerationProgress {
  const speechKey = `${voiceId} ${action.content}`;
  const known = progressByMessageId.get(messageId);
  if (known?.speechKey === speechKey) return known;
  // If there is an earlier attempt (`known`), the text or the voice has changed since. The job id
  // in the message is then outdated, so a new job is needed.
  const jobId = known ? undefined : getJobIdIfVoiceUnchanged(action.jobId, voiceId);
  const progress: SpeechGenerationProgress = { speechKey, jobId };
  progressByMessageId.set(messageId, progress);
  return progress;
}

/** Saves a finished step, so that a retry does not pay for it again. */
export function saveSpeechGenerationProgress(
  messageId: string,
  step: { jobId: string | undefined } | { audio: GeneratedSpeechFile },
): void {
  const progress = progressByMessageId.get(messageId);
  if (progress) progressByMessageId.set(messageId, { ...progress, ...step });
}

/**
 * Deletes what is known about the generation of a voice message. Call this when the audio is stored
 * with the message, because no retry will follow.
 */
export const deleteSpeechGenerationProgress = (messageId: string): boolean =>
  progressByMessageId.delete(messageId);
