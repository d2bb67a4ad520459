import type { StoredFile } from '@/core/uploads';
import type { QuotedMessage, UserImageAction, UserVoiceAction } from '@/model';

/** What the user shows or says, which a role receives in words. */
export type MediaAction = (UserImageAction & { quotedMessage?: QuotedMessage }) | UserVoiceAction;
export type MediaType = MediaAction['type'];

/** What changes while a picture or a recording is uploaded and understood. */
export type MediaChanges = Partial<Omit<UserImageAction, 'type'> & Omit<UserVoiceAction, 'type'>>;

/** The storage's record of a file that is there already. */
export type UploadedFile = StoredFile;

/** Brings pictures and recordings to the storage, and has them put into words. */
export interface Recognition {
  /** Answers the job that puts the file into words. It rejects when there is none. */
  uploadAndRecognize: (
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: UploadedFile,
  ) => Promise<string>;
  /** Waits for the words and writes them into the message. False when there are none. */
  pollRecognitionResult: (jobId: string, messageId: string, type: MediaType) => Promise<boolean>;
  /** The same once more for a message that has failed. Nothing when it could not begin. */
  retryRecognition: (messageId: string, type: MediaType) => Promise<boolean | undefined>;
}
