import type { StoredFile } from '@/core/uploads';
import type {
  LocalMessage,
  QuotedMessage,
  UserImageMessageContent,
  UserVoiceMessageContent,
} from '@/model';

/** An image or a recording from the user. The role receives it as text. */
export type MediaMessageContent =
  (UserImageMessageContent & { quotedMessage?: QuotedMessage }) | UserVoiceMessageContent;
export type MediaType = MediaMessageContent['type'];

export interface MediaMessageIdAndType {
  id: string;
  type: MediaType;
}

/**
 * The fields of a message that change while its image or recording is uploaded and converted to
 * text. A field that is set to undefined is removed from the message.
 */
export type MediaMessageChanges = Partial<
  Omit<UserImageMessageContent, 'type'> & Omit<UserVoiceMessageContent, 'type'>
>;

/** The storage server's record of an uploaded file. */
export type StoredMediaFile = StoredFile;

/**
 * The functions and settings that `createMediaToTextConverter` needs. 1:1 chats and groups pass
 * different ones.
 */
export interface MediaToTextConverterOptions {
  /**
   * Changes the content of an image or voice message. Never rejects.
   *
   * While the file is being uploaded and converted to text, use only this function, because it also
   * records that the role still has to reply.
   */
  updateRecognitionMessage: (messageId: string, changes: MediaMessageChanges) => Promise<void>;
  /** Refetches the user's balance. */
  refetchAssets: () => unknown;
  /**
   * Requests the role's reply to an image or a recording. Called only after a retry has converted
   * the file to text.
   */
  handleGenerateWithReplyMode: (message: LocalMessage) => unknown;
  /** The role's language, in which images are described. */
  languageCode?: string;
  /**
   * Removes a message whose image was refused. Groups lack this function: their messages stay and
   * are marked as failed.
   */
  removeLocalMessage?: (messageId: string) => void;
}

/**
 * Uploads images and recordings, and converts them to text for the role ("recognition"). A new
 * message goes through `uploadAndRecognize` and then `pollRecognitionResult`. `retryRecognition`
 * repeats the steps that have failed.
 */
export interface MediaToTextConverter {
  /**
   * Uploads the file unless `uploaded` is given, and starts the job that converts the file to text.
   * Resolves to the job's id. Rejects if no job could be started. The caller must then mark the
   * message as failed.
   */
  uploadAndRecognize: (
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: StoredMediaFile,
  ) => Promise<string>;
  /**
   * Waits for the job that converts the file to text, and stores the text in the message. If the
   * job fails, marks the message as failed, shows a toast and resolves to false.
   */
  pollRecognitionResult: (jobId: string, messageId: string, type: MediaType) => Promise<boolean>;
  /**
   * Tries again to upload a failed image or recording and to convert it to text. The role then
   * replies. If a step fails, marks the message as failed. Never rejects.
   */
  retryRecognition: (messageId: string, type: MediaType) => Promise<MediaToTextRetryOutcome>;
}

/**
 * How the retry of a failed message has ended:
 * - "recognized": the message has its text, and the role replies.
 * - "failed": the user has seen the reason, and can retry again.
 * - "fileMissing": the file is no longer on this device. The user has seen a toast.
 * - "skipped": nothing was done, for example because another retry is running.
 */
export type MediaToTextRetryOutcome = 'recognized' | 'failed' | 'fileMissing' | 'skipped';
