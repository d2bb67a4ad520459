import { getFailureWords, mediaInWorkIds, MessageType, MIN_BALANCE_FOR_IMAGE } from '@/ai';
import { sensorTrack, type TrackProperties } from '@/core/analytics';
import { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import type { Contact, LocalMessage, QuotedMessage } from '@/model';
import { releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { addMessage, canWriteTo, validateSendMessage } from '../sending/sendMessage';
import { removeLocalMessages } from '../sending/storeMessages';
import { REFUSED_IMAGE } from './createRecognition';
import { drawPicture } from './drawPicture';
import { getMediaFile, MEDIA_KINDS } from './mediaKinds';
import { dropPicture, keepPicture } from './pictureCopies';
import type { MediaAction, MediaType, Recognition, UploadedFile } from './types';
import { updateRecognitionMessage } from './updateRecognitionMessage';
import { getVoiceMinimum } from './voiceMinimum';

export interface MediaSender {
  chat: OpenChat;
  contact?: Contact;
  /** Absent while it is not known. */
  balance?: number;
  recognition: Recognition;
  /** Has the role answer what it can understand now. */
  answerWaiting: (message: LocalMessage) => Promise<void>;
  /** Shows and stores a message in the way of the chat, unless it is that of one role. */
  add?: (content: string, type: MediaType) => AddedMessage | undefined;
  /** A message was taken away again. */
  onRemoved?: () => void;
  /** What analytics hears of the chat. */
  place?: TrackProperties;
}

function remove({ chat, onRemoved }: MediaSender, id: string): void {
  removeLocalMessages(chat.latest, [id]);
  onRemoved?.();
}

type AddedMessage = ReturnType<typeof addMessage>;

interface SentMedia {
  id: string;
  type: MediaType;
}

function addForRole(
  { chat, contact, balance }: MediaSender,
  content: string,
  type: MediaType,
): AddedMessage | undefined {
  const isImage = type === 'user_image';
  const minimum = isImage ? MIN_BALANCE_FOR_IMAGE : getVoiceMinimum();
  if (!canWriteTo(chat, contact) || !validateSendMessage(balance, minimum)) return undefined;
  const kind = isImage ? MessageType.Image : MessageType.Voice;
  return addMessage(chat, { content, type: kind, contact });
}

/** Shows the message and stores it. Answers nothing when it is refused. */
async function begin(sender: MediaSender, action: MediaAction): Promise<SentMedia | undefined> {
  const { chat, add = addForRole.bind(null, sender) } = sender;
  const { type } = action;
  // Until the database is there the offline queue has the message, and what becomes of it.
  const isLate = !shouldUseDatabase(chat.chatId);
  const added = add(JSON.stringify({ ...action, status: 'uploading' }), type);
  if (!added) return undefined;
  const { stored } = added;
  const { id } = added.message;
  mediaInWorkIds.add(id);
  if ((await stored) || isLate) return { id, type };

  mediaInWorkIds.delete(id);
  remove(sender, id);
  toast.error(i18n.t(MEDIA_KINDS[type].texts.notSent));
  return undefined;
}

/** The message stays, and can be sent again. */
async function fail(
  { chat, place }: MediaSender,
  { id, type }: SentMedia,
  error: unknown,
): Promise<void> {
  if (chat.session.aborted) return;
  const { name, texts } = MEDIA_KINDS[type];
  const errorMsg = getFailureWords(error, texts.notSent);
  await updateRecognitionMessage(chat, id, { status: 'failed', errorMsg });
  sensorTrack.click(`upload_${name}_failed`, {
    ...place,
    content_info: { content: errorMsg, type: name.toUpperCase() },
  });
  if (isInsufficientBalanceError(error)) tellInsufficientBalance(error);
}

/** Does the work of a message that is shown. It never rejects. */
async function during(
  sender: MediaSender,
  sent: SentMedia,
  work: () => Promise<void>,
): Promise<void> {
  try {
    await work();
  } catch (error) {
    await fail(sender, sent, error);
  } finally {
    mediaInWorkIds.delete(sent.id);
  }
}

async function recognizeAndReply(
  { recognition, answerWaiting }: MediaSender,
  { id, type }: SentMedia,
  uri: string | undefined,
  uploaded?: UploadedFile,
): Promise<void> {
  if (!uri) throw new Error(MEDIA_KINDS[type].texts.missing);
  const jobId = await recognition.uploadAndRecognize(uri, id, type, uploaded);
  if (!(await recognition.pollRecognitionResult(jobId, id, type))) return;
  // The user may have deleted it meanwhile.
  const understood = await MessageRepository.getById(id);
  if (understood) void answerWaiting(understood);
}

/** Sends a recording or a picture. False when there is no message of it. */
export async function sendRecognition(
  sender: MediaSender,
  action: MediaAction,
  uploaded?: UploadedFile,
): Promise<boolean> {
  const sent = await begin(sender, action);
  if (!sent) return false;
  void during(sender, sent, () => recognizeAndReply(sender, sent, getMediaFile(action), uploaded));
  return true;
}

/** Sends a picked picture, which has to pass moderation before anybody else sees it. */
export async function sendImage(
  sender: MediaSender,
  picked: string,
  quotedMessage?: QuotedMessage,
): Promise<void> {
  const { chat } = sender;
  const sent = await begin(sender, {
    type: 'user_image',
    imageUri: picked,
    auditPending: true,
    quotedMessage,
  });
  if (!sent) return;
  const keep = async <Uri extends string>(picture: Uri): Promise<Uri> => {
    const imageUri = await keepPicture(sent.id, picture);
    await updateRecognitionMessage(chat, sent.id, { imageUri });
    return imageUri;
  };
  await during(sender, sent, async () => {
    await keep(picked);
    const drawn = await drawPicture(picked);
    const uri = await keep(drawn);
    if (uri !== drawn) releaseImage(drawn);
    const { success, file } = await checkImage(uri);
    if (chat.session.aborted) return;
    if (!success) {
      remove(sender, sent.id);
      void dropPicture(sent.id);
      toast.error(i18n.t(REFUSED_IMAGE));
      return;
    }
    await updateRecognitionMessage(chat, sent.id, { auditPending: false });
    await recognizeAndReply(sender, sent, uri, file);
  });
}
