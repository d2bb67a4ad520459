import type { LocalMessage, QuotedMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import type { SendMessageResult } from '../sending/sendMessage';
import { deleteMessageImageCopy, prepareAndStoreImage } from './imageCopies';
import { uploadAndModerateImage } from './imageModeration';
import { getLocalMediaUri } from './mediaContent';
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaProcessingConfig';
import { removeMediaMessage, runMediaUpload, type MediaChat } from './runMediaUpload';
import type {
  MediaMessageContent,
  MediaMessageIdAndType,
  MediaToTextConverter,
  MediaType,
  StoredMediaFile,
} from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';

/** An open chat, with the functions for sending images and recordings in this chat. */
export interface MediaSendingContext extends MediaChat {
  recognition: MediaToTextConverter;
  /** Requests the reply to an image or a recording, after the file has been converted to text. */
  requestReplies: (message: LocalMessage) => Promise<void>;
  /**
   * Shows and stores the message. Returns undefined if the user may not send it, for example
   * because the balance is too low.
   */
  addMessage: (content: string, type: MediaType) => SendMessageResult | undefined;
}

/**
 * Sends a recording, or an image that needs no moderation. Resolves to whether the message was
 * added to the chat, without waiting for the upload.
 */
export async function sendMediaWithoutModeration(
  sender: MediaSendingContext,
  action: MediaMessageContent,
  uploaded?: StoredMediaFile,
): Promise<boolean> {
  const { type } = action;
  const added = addMediaMessage(sender, action);
  if (!added) return false;
  void runMediaUpload(sender, added, type, async () => {
    const uri = getLocalMediaUri(action);
    // `runMediaUpload` marks the message as failed, with the text of this error as the reason.
    if (!uri) throw new Error(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].textKeys.fileMissingOnSend);
    await recognizeAndReply(sender, { id: added.message.id, type }, uri, uploaded);
  });
  // If the message cannot be stored, `runMediaUpload` removes it.
  const result = await added.stored;
  return result !== 'failed';
}

/**
 * Sends an image that the user has picked. Nobody else can see it until it has passed moderation.
 * Resolves when the role's reply has been requested or a step has failed. Never rejects.
 */
export async function sendImage(
  sender: MediaSendingContext,
  picked: string,
  quotedMessage?: QuotedMessage,
): Promise<void> {
  const { chat } = sender;
  const type = 'user_image';
  const content = { type, imageUri: picked, auditPending: true, quotedMessage } as const;
  const added = addMediaMessage(sender, content);
  if (!added) return;
  const { id } = added.message;
  await runMediaUpload(sender, added, type, async () => {
    const uri = await prepareAndStoreImage(chat, id, picked);
    const file = await uploadAndModerateImage(uri);
    if (chat.session.aborted) return;
    if (!file) {
      removeMediaMessage(sender, id);
      void deleteMessageImageCopy(id);
      return;
    }
    await updateRecognitionMessage(chat, id, { auditPending: false });
    await recognizeAndReply(sender, { id, type }, uri, file);
  });
}

const addMediaMessage = (
  { addMessage }: MediaSendingContext,
  action: MediaMessageContent,
): SendMessageResult | undefined =>
  addMessage(JSON.stringify({ ...action, status: 'uploading' }), action.type);

/** Uploads a file unless `uploaded` is set, converts it to text, and requests the role's reply. */
async function recognizeAndReply(
  { chat, recognition, requestReplies }: MediaSendingContext,
  { id, type }: MediaMessageIdAndType,
  uri: string,
  uploaded?: StoredMediaFile,
): Promise<void> {
  // The conversion to text costs money, so skip it if the user has deleted the message during the
  // moderation.
  const message = await findCurrentMessage(chat, id);
  if (!message) return;

  const jobId = await recognition.uploadAndRecognize(uri, id, type, uploaded);
  const isRecognized = await recognition.pollRecognitionResult(jobId, id, type);
  // If the job has failed, `pollRecognitionResult` has already marked the message as failed, and
  // has told the user why.
  if (!isRecognized) return;

  const recognizedMessage = await findCurrentMessage(chat, id);
  if (recognizedMessage) void requestReplies(recognizedMessage);
}

/** Returns the message with its latest changes, or undefined if the user has deleted it. */
async function findCurrentMessage(
  chat: ChatController,
  id: string,
): Promise<LocalMessage | undefined> {
  // Until the database is open, only the list contains new messages.
  if (!shouldUseDatabase(chat.chatId)) return chat.findShownMessage(id);
  const stored = await MessageRepository.getById(id);
  return stored ?? undefined;
}
