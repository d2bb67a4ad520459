import { getFailureMessage, messageIdsWithRunningUpload } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import type { LocalMessage, QuotedMessage } from '@/model';
import { revokeBrowserImageUrl, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import type { ChatController } from '../ChatController';
import type { SendMessageResult } from '../sending/sendMessage';
import { deleteMessagesFromDeviceOnly } from '../sending/storeMessages';
import { copyImageWithoutMetadata } from './copyImageWithoutMetadata';
import { getLocalMediaUri, MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaKinds';
import { removeUnsafeImageMessage, storeMessageImageCopy } from './imageCopies';
import type {
  MediaMessageContent,
  MediaMessageIdAndType,
  MediaToTextConverter,
  MediaType,
  StoredMediaFile,
} from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';

/** An open chat, with the functions for sending images and recordings in this chat. */
export interface MediaSendingContext {
  chat: ChatController;
  recognition: MediaToTextConverter;
  /** Requests the role's reply to an image or a recording that was just converted to text. */
  requestReplies: (message: LocalMessage) => Promise<void>;
  /**
   * Shows and stores the message. Returns undefined if the user may not send it, for example
   * because the balance is too low.
   */
  addMessage: (content: string, type: MediaType) => SendMessageResult | undefined;
  /** Called when a message was removed, because it could not be stored or was refused. */
  onRemoved?: () => void;
  chatProperties?: AnalyticsProperties;
}

/*
 * How images and recordings are sent:
 * 1. `addMediaMessage` adds the message to the chat.
 * 2. Images that the user has picked pass through moderation.
 * 3. The file is uploaded and converted to text, which the role can read.
 * 4. The role replies.
 *
 * If step 2 or 3 throws an error, `addMediaMessage` marks the message as failed, so that the user
 * can retry.
 */

/**
 * Adds a message with an image or a recording to the chat, and then starts `processFile`. Never
 * rejects.
 *
 * Waits until the message is stored, but not for `processFile`: the promise `processed` in the
 * result resolves when `processFile` has ended. Resolves to undefined if the message could not be
 * added.
 */
async function addMediaMessage(
  sender: MediaSendingContext,
  action: MediaMessageContent,
  processFile: (message: MediaMessageIdAndType) => Promise<void>,
): Promise<{ processed: Promise<void> } | undefined> {
  const { type } = action;
  const content = JSON.stringify({ ...action, status: 'uploading' });
  const added = sender.addMessage(content, type);
  if (!added) return undefined;
  const { id } = added.message;
  // Mark the upload as running. Otherwise the list would treat it as interrupted, and show the
  // message as failed.
  messageIdsWithRunningUpload.add(id);
  const result = await added.stored;
  if (result === 'failed') {
    messageIdsWithRunningUpload.delete(id);
    removeMediaMessage(sender, id);
    toast.error(i18n.t(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].textKeys.notSent));
    return undefined;
  }
  const message = { id, type };
  const processed = processFile(message)
    .catch((error: unknown) => markMediaAsFailed(sender, message, error))
    .finally(() => messageIdsWithRunningUpload.delete(id));
  return { processed };
}

function removeMediaMessage({ chat, onRemoved }: MediaSendingContext, id: string): void {
  deleteMessagesFromDeviceOnly(chat.latest, [id]);
  onRemoved?.();
}

/** Never rejects, because `updateRecognitionMessage` never does. */
async function markMediaAsFailed(
  { chat, chatProperties }: MediaSendingContext,
  { id, type }: MediaMessageIdAndType,
  error: unknown,
): Promise<void> {
  if (chat.session.aborted) return;
  const { name, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const errorMsg = getFailureMessage(error, textKeys.notSent);
  await updateRecognitionMessage(chat, id, { status: 'failed', errorMsg });
  sensorTrack.click(`upload_${name}_failed`, {
    ...chatProperties,
    content_info: { content: errorMsg, type: name.toUpperCase() },
  });
  if (isInsufficientBalanceError(error)) showInsufficientBalance(error);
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
  const sent = await addMediaMessage(sender, action, async (message) => {
    const uri = getLocalMediaUri(action);
    const { textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[action.type];
    if (!uri) throw new Error(textKeys.fileMissingOnSend);
    await recognizeAndReply(sender, message, uri, uploaded);
  });
  return sent !== undefined;
}

/**
 * Sends an image that the user has picked. Nobody else can see it until it has passed moderation.
 * Resolves when the role's reply was requested or a step has failed. Never rejects.
 */
export async function sendImage(
  sender: MediaSendingContext,
  picked: string,
  quotedMessage?: QuotedMessage,
): Promise<void> {
  const { chat } = sender;
  const action = {
    type: 'user_image',
    imageUri: picked,
    auditPending: true,
    quotedMessage,
  } as const;
  const sent = await addMediaMessage(sender, action, async (message) => {
    const uri = await storeImageWithoutMetadata(chat, message.id, picked);
    const { success: isApproved, file } = await checkImage(uri);
    if (chat.session.aborted) return;
    if (!isApproved) {
      removeUnsafeImageMessage(message.id, (id) => removeMediaMessage(sender, id));
      return;
    }
    await updateRecognitionMessage(chat, message.id, { auditPending: false });
    await recognizeAndReply(sender, message, uri, file);
  });
  await sent?.processed;
}

/**
 * Redraws a picked image, which removes its metadata, and stores the new image for the message.
 * Returns the URI of the new image. Rejects if the image cannot be redrawn.
 */
async function storeImageWithoutMetadata(
  chat: ChatController,
  messageId: string,
  picked: string,
): Promise<MetadataFreeImageUri> {
  /** Returns the URI of the copy, or of the image itself if there was no space. */
  const storeCopy = async <Uri extends string>(image: Uri): Promise<Uri> => {
    const imageUri = await storeMessageImageCopy(messageId, image);
    await updateRecognitionMessage(chat, messageId, { imageUri });
    return imageUri;
  };
  // Removing the metadata takes a moment, so first store the picked image. If the app closes
  // meanwhile, the user can still retry.
  await storeCopy(picked);
  const redrawn = await copyImageWithoutMetadata(picked);
  const stored = await storeCopy(redrawn);
  // Delete the temporary image, unless the message uses it because there was no space for a copy.
  if (stored !== redrawn) revokeBrowserImageUrl(redrawn);
  return stored;
}

/**
 * Uploads a file, converts it to text, and requests the role's reply. If the file is already on the
 * server, pass its record as `uploaded` to skip the upload.
 */
async function recognizeAndReply(
  { recognition, requestReplies }: MediaSendingContext,
  { id, type }: MediaMessageIdAndType,
  uri: string,
  uploaded?: StoredMediaFile,
): Promise<void> {
  const jobId = await recognition.uploadAndRecognize(uri, id, type, uploaded);
  const isRecognized = await recognition.pollRecognitionResult(jobId, id, type);
  // If the job has failed, `pollRecognitionResult` has already marked the message as failed, and
  // has told the user why.
  if (!isRecognized) return;
  // Read the message again, since the user may have deleted it while the file was being converted
  // to text.
  const recognized = await MessageRepository.getById(id);
  if (recognized) void requestReplies(recognized);
}
