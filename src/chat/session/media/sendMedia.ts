import { getFailureMessage, mediaInProgressIds } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import type { LocalMessage, QuotedMessage } from '@/model';
import { releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import type { AddedMessage } from '../sending/sendMessage';
import { removeLocalMessages } from '../sending/storeMessages';
import { redrawImage } from './redrawImage';
import { getMediaUri, MEDIA_KINDS } from './mediaKinds';
import { discardRefusedImage, storeImageCopy } from './imageCopies';
import type { MediaAction, MediaType, RecognitionHandlers, UploadedFile } from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';

/** A chat that sends images and recordings. */
export interface MediaSender {
  chat: OpenChat;
  recognition: RecognitionHandlers;
  /** Requests the role's reply to an image or a recording that was just converted to text. */
  requestReplies: (message: LocalMessage) => Promise<void>;
  /**
   * Shows and stores the message. Returns undefined if the user may not send it. 1:1 chats use
   * `addMediaToRoleChat`.
   */
  addMessage: (content: string, type: MediaType) => AddedMessage | undefined;
  /** Called when a message was removed, because it could not be stored or was refused. */
  onRemoved?: () => void;
  /** Properties of the chat for analytics. */
  chatProperties?: AnalyticsProperties;
}

function removeMessage({ chat, onRemoved }: MediaSender, id: string): void {
  removeLocalMessages(chat.latest, [id]);
  onRemoved?.();
}

interface SentMedia {
  id: string;
  type: MediaType;
}

/** Marks the message as failed. The message stays in the chat, so that the user can retry. */
async function markFailed(
  { chat, chatProperties }: MediaSender,
  { id, type }: SentMedia,
  error: unknown,
): Promise<void> {
  if (chat.session.aborted) return;
  const { name, texts } = MEDIA_KINDS[type];
  const errorMsg = getFailureMessage(error, texts.notSent);
  await updateRecognitionMessage(chat, id, { status: 'failed', errorMsg });
  sensorTrack.click(`upload_${name}_failed`, {
    ...chatProperties,
    content_info: { content: errorMsg, type: name.toUpperCase() },
  });
  if (isInsufficientBalanceError(error)) showInsufficientBalance(error);
}

type AddMediaOutcome =
  /** The user may not send the message, or it could not be stored. The user has seen the reason. */
  | { kind: 'notAdded' }
  /** `finished` resolves when the file is processed or the message is marked as failed. */
  | { kind: 'added'; finished: Promise<void> };

/**
 * Shows and stores a message with an image or a recording, and then calls `processFile`, which
 * uploads the file and converts it to text. If `processFile` fails, marks the message as failed.
 * Resolves before `processFile` has ended. `finished` never rejects.
 */
async function addMediaMessage(
  sender: MediaSender,
  action: MediaAction,
  processFile: (sent: SentMedia) => Promise<void>,
): Promise<AddMediaOutcome> {
  const { type } = action;
  // If the database is not open yet, `stored` resolves to false. This is not a failure, since the
  // message is in the offline queue and will be stored later.
  const isDatabaseClosed = !shouldUseDatabase(sender.chat.chatId);
  const content = JSON.stringify({ ...action, status: 'uploading' });
  const added = sender.addMessage(content, type);
  if (!added) return { kind: 'notAdded' };
  const sent: SentMedia = { id: added.message.id, type };
  // Mark the upload as running. Otherwise the list would treat it as interrupted, and show the
  // message as failed.
  mediaInProgressIds.add(sent.id);
  const isStored = await added.stored;
  const isStoredOrQueued = isStored || isDatabaseClosed;
  if (!isStoredOrQueued) {
    mediaInProgressIds.delete(sent.id);
    removeMessage(sender, sent.id);
    toast.error(i18n.t(MEDIA_KINDS[type].texts.notSent));
    return { kind: 'notAdded' };
  }
  const finished = processFile(sent)
    .catch((error: unknown) => markFailed(sender, sent, error))
    .finally(() => mediaInProgressIds.delete(sent.id));
  return { kind: 'added', finished };
}

async function recognizeAndReply(
  { recognition, requestReplies }: MediaSender,
  { id, type }: SentMedia,
  uri: string | undefined,
  uploaded?: UploadedFile,
): Promise<void> {
  if (!uri) throw new Error(MEDIA_KINDS[type].texts.fileMissingOnSend);
  const jobId = await recognition.uploadAndRecognize(uri, id, type, uploaded);
  const isRecognized = await recognition.pollRecognitionResult(jobId, id, type);
  if (!isRecognized) return;
  // Read the message again, since the user may have deleted it while the file was being converted
  // to text.
  const recognized = await MessageRepository.getById(id);
  if (recognized) void requestReplies(recognized);
}

/**
 * Sends a recording, or an image that needs no moderation. Resolves to false if no message was
 * added.
 */
export async function sendMediaWithoutModeration(
  sender: MediaSender,
  action: MediaAction,
  uploaded?: UploadedFile,
): Promise<boolean> {
  const outcome = await addMediaMessage(sender, action, (sent) =>
    recognizeAndReply(sender, sent, getMediaUri(action), uploaded),
  );
  return outcome.kind === 'added';
}

/**
 * Sends an image that the user has picked. Nobody else can see it until it has passed moderation.
 * Never rejects: after a failure, the message is marked as failed.
 */
export async function sendImage(
  sender: MediaSender,
  picked: string,
  quotedMessage?: QuotedMessage,
): Promise<void> {
  const action: MediaAction = {
    type: 'user_image',
    imageUri: picked,
    auditPending: true,
    quotedMessage,
  };
  const outcome = await addMediaMessage(sender, action, (sent) =>
    moderateAndRecognize(sender, sent, picked),
  );
  if (outcome.kind === 'added') await outcome.finished;
}

/**
 * Has a picked image moderated, converts it to text and requests the reply. Removes the message if
 * moderation refuses the image. Rejects if a step fails.
 */
async function moderateAndRecognize(
  sender: MediaSender,
  sent: SentMedia,
  picked: string,
): Promise<void> {
  const { chat } = sender;
  // Redrawing takes a moment, so first store the picked image. If the app closes meanwhile, the
  // user can still retry.
  await storeCopyInMessage(chat, sent.id, picked);
  const redrawn = await redrawImage(picked);
  const uri = await storeCopyInMessage(chat, sent.id, redrawn);
  if (uri !== redrawn) releaseImage(redrawn);

  const { success, file } = await checkImage(uri);
  if (chat.session.aborted) return;
  if (!success) {
    discardRefusedImage(sent.id, (id) => removeMessage(sender, id));
    return;
  }
  await updateRecognitionMessage(chat, sent.id, { auditPending: false });
  await recognizeAndReply(sender, sent, uri, file);
}

/** Copies an image to a file that survives a reload, and stores the file's URI in the message. */
async function storeCopyInMessage<Uri extends string>(
  chat: OpenChat,
  messageId: string,
  image: Uri,
): Promise<Uri> {
  const imageUri = await storeImageCopy(messageId, image);
  await updateRecognitionMessage(chat, messageId, { imageUri });
  return imageUri;
}
