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
   * Changes an image or voice message. Never rejects. Always use this function to store the text of
   * an image or a recording, because it also records that the role still has to reply.
   */
  updateRecognitionMessage: (messageId: string, changes: MediaMessageChanges) => Promise<void>;
  /** Refetches the user's balance. */
  refetchAssets: () => unknown;
  /**
   * Requests the role's reply to an image or a recording after a successful retry. If the first
   * attempt succeeds, `sendMedia.ts` requests the reply.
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
 * Converts images and recordings to text for the role ("recognition"). For a new message, call
 * `uploadAndRecognize` and then `pollRecognitionResult`.
 */
export interface MediaToTextConverter {
  /**
   * Uploads the file unless `uploaded` is given. Resolves to the id of the job that converts the
   * file to text. If this function rejects, the caller must mark the message as failed.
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
 * How the retry of a failed image or recording has ended:
 * - "failed": a step has failed, or moderation has refused the image.
 * - "fileMissing": the file is no longer on this device. The user has seen a toast.
 * - "skipped": another retry is running, the message no longer exists, or the user has signed out.
 */
export type MediaToTextRetryOutcome = 'recognized' | 'failed' | 'fileMissing' | 'skipped';
