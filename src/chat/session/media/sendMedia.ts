import { getFailureMessage, mediaInProgressIds, MessageType, MIN_BALANCE_FOR_IMAGE } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import type { Contact, LocalMessage, QuotedMessage } from '@/model';
import { releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { addMessage, canWriteToRole, validateSendMessage } from '../sending/sendMessage';
import { removeLocalMessages } from '../sending/storeMessages';
import { IMAGE_REFUSED_KEY } from './createRecognition';
import { redrawImage } from './redrawImage';
import { getMediaUri, MEDIA_KINDS } from './mediaKinds';
import { deleteImageCopy, storeImageCopy } from './imageCopies';
import type { MediaAction, MediaType, RecognitionHandlers, UploadedFile } from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';
import { getMinVoiceBalance } from './minVoiceBalance';

export interface MediaSender {
  chat: OpenChat;
  contact?: Contact;
  /** The user's balance in Pirra (the app's currency). Undefined until it is loaded. */
  balance?: number;
  recognition: RecognitionHandlers;
  /** Requests the role's reply to an image or a recording that was just converted to text. */
  requestReplies: (message: LocalMessage) => Promise<void>;
  /**
   * Shows and stores the message. Only groups set this function. Without it, the message is added
   * to a 1:1 chat.
   */
  addMessage?: (content: string, type: MediaType) => AddedMessage | undefined;
  onRemoved?: () => void;
  /** Properties of the chat for analytics. */
  chatProperties?: AnalyticsProperties;
}

function removeMessage({ chat, onRemoved }: MediaSender, id: string): void {
  removeLocalMessages(chat.latest, [id]);
  onRemoved?.();
}

type AddedMessage = ReturnType<typeof addMessage>;

interface SentMedia {
  id: string;
  type: MediaType;
}

function addToRoleChat(
  { chat, contact, balance }: MediaSender,
  content: string,
  type: MediaType,
): AddedMessage | undefined {
  const isImage = type === 'user_image';
  const minimum = isImage ? MIN_BALANCE_FOR_IMAGE : getMinVoiceBalance();
  if (!canWriteToRole(chat, contact) || !validateSendMessage(balance, minimum)) return undefined;
  const kind = isImage ? MessageType.Image : MessageType.Voice;
  return addMessage(chat, { content, type: kind, contact });
}

/**
 * Shows and stores the message. Resolves to undefined if the user may not send it, or if it could
 * not be stored.
 */
async function addUploadingMessage(
  sender: MediaSender,
  action: MediaAction,
): Promise<SentMedia | undefined> {
  const { chat } = sender;
  const { type } = action;
  // If the database is not open yet, `stored` resolves to false, but the message is in the offline
  // queue and will be stored later.
  const isDatabaseClosed = !shouldUseDatabase(chat.chatId);
  const content = JSON.stringify({ ...action, status: 'uploading' });
  const added = sender.addMessage
    ? sender.addMessage(content, type)
    : addToRoleChat(sender, content, type);
  if (!added) return undefined;
  const { stored } = added;
  const { id } = added.message;
  mediaInProgressIds.add(id);
  const isStored = await stored;
  if (isStored || isDatabaseClosed) return { id, type };

  mediaInProgressIds.delete(id);
  removeMessage(sender, id);
  toast.error(i18n.t(MEDIA_KINDS[type].texts.notSent));
  return undefined;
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

/** Runs the work on a message. If the work fails, marks the message as failed. Never rejects. */
async function runOrMarkFailed(
  sender: MediaSender,
  sent: SentMedia,
  work: () => Promise<void>,
): Promise<void> {
  try {
    await work();
  } catch (error) {
    await markFailed(sender, sent, error);
  } finally {
    mediaInProgressIds.delete(sent.id);
  }
}

async function recognizeAndReply(
  { recognition, requestReplies }: MediaSender,
  { id, type }: SentMedia,
  uri: string | undefined,
  uploaded?: UploadedFile,
): Promise<void> {
  if (!uri) throw new Error(MEDIA_KINDS[type].texts.missing);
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
  const sent = await addUploadingMessage(sender, action);
  if (!sent) return false;
  void runOrMarkFailed(sender, sent, () =>
    recognizeAndReply(sender, sent, getMediaUri(action), uploaded),
  );
  return true;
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
  const { chat } = sender;
  const sent = await addUploadingMessage(sender, {
    type: 'user_image',
    imageUri: picked,
    auditPending: true,
    quotedMessage,
  });
  if (!sent) return;
  const storeCopy = async <Uri extends string>(image: Uri): Promise<Uri> => {
    const imageUri = await storeImageCopy(sent.id, image);
    await updateRecognitionMessage(chat, sent.id, { imageUri });
    return imageUri;
  };
  await runOrMarkFailed(sender, sent, async () => {
    await storeCopy(picked);
    const redrawn = await redrawImage(picked);
    const uri = await storeCopy(redrawn);
    if (uri !== redrawn) releaseImage(redrawn);
    const { success, file } = await checkImage(uri);
    if (chat.session.aborted) return;
    if (!success) {
      removeMessage(sender, sent.id);
      void deleteImageCopy(sent.id);
      toast.error(i18n.t(IMAGE_REFUSED_KEY));
      return;
    }
    await updateRecognitionMessage(chat, sent.id, { auditPending: false });
    await recognizeAndReply(sender, sent, uri, file);
  });
}
