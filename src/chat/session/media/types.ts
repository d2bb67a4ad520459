import type { StoredFile } from '@/core/uploads';
import type { QuotedMessage, UserImageAction, UserVoiceAction } from '@/model';

/** An image or a recording from the user. The role receives it as text. */
export type MediaAction = (UserImageAction & { quotedMessage?: QuotedMessage }) | UserVoiceAction;
export type MediaType = MediaAction['type'];

/**
 * The fields of a message that change while its image or recording is uploaded and converted to
 * text.
 */
export type MediaChanges = Partial<Omit<UserImageAction, 'type'> & Omit<UserVoiceAction, 'type'>>;

/** The storage server's record of an uploaded file. */
export type UploadedFile = StoredFile;

/**
 * Uploads images and recordings. Then a job on the server converts them to text for the role
 * ("recognition").
 */
export interface RecognitionHandlers {
  /**
   * Resolves to the id of the job that converts the file to text. Rejects if no job could be
   * started.
   */
  uploadAndRecognize: (
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: UploadedFile,
  ) => Promise<string>;
  /**
   * Waits for the job that converts the file to text, and stores the text in the message. If the
   * job fails, shows an error message and resolves to false.
   */
  pollRecognitionResult: (jobId: string, messageId: string, type: MediaType) => Promise<boolean>;
  /** Tries again to upload a failed image or recording and to convert it to text. Never rejects. */
  retryRecognition: (messageId: string, type: MediaType) => Promise<RetryOutcome>;
}

/**
 * How the retry of a failed message has ended:
 * - "recognized": the message has its text, and the role replies.
 * - "failed": the user has seen the reason, and can retry again.
 * - "skipped": the retry did not start, because the file or the message is gone, or because another
 *   retry is running. Also used after a sign-out.
 */
export type RetryOutcome = 'recognized' | 'failed' | 'skipped';
