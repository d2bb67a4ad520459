import { getFailureMessage, mediaInProgressIds } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { parseMessageContent } from '@/model';
import { checkLocalFileExists } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { discardRefusedImage, IMAGE_REFUSED_KEY } from './imageCopies';
import { getMediaUri, MEDIA_KINDS } from './mediaKinds';
import { sendRedrawnImage } from './redrawImage';
import type {
  MediaAction,
  MediaType,
  RecognitionHandlers,
  RecognitionInput,
  RecognitionRetryOutcome,
  UploadedFile,
} from './types';

type RecognitionRetryInput = RecognitionInput &
  Pick<RecognitionHandlers, 'uploadAndRecognize' | 'pollRecognitionResult'>;

/**
 * Tries again to upload a failed image or recording and to convert it to text, and then requests
 * the role's reply. Never rejects: after a failure, the message is marked as failed again.
 */
export async function retryFailedRecognition(
  messageId: string,
  type: MediaType,
  input: RecognitionRetryInput,
): Promise<RecognitionRetryOutcome> {
  // Ignore a second press of the retry button, since a second job would cost money.
  if (mediaInProgressIds.has(messageId)) return 'skipped';
  const signal = getSessionSignal();
  mediaInProgressIds.add(messageId);
  try {
    const message = await MessageRepository.getById(messageId);
    const action = message && parseMessageContent(message.content);
    if (!action || !isActionOfType(action, type)) return 'skipped';
    const outcome = await continueRecognition(messageId, action, input);
    if (outcome !== 'recognized') return outcome;
    // Read the message a second time, since it now contains the text of the image or recording.
    const recognized = await MessageRepository.getById(messageId);
    if (recognized) input.handleGenerateWithReplyMode(recognized);
    return outcome;
  } catch (error) {
    if (signal.aborted) return 'skipped';
    const errorMsg = getFailureMessage(error, MEDIA_KINDS[type].texts.notUnderstood);
    await input.updateRecognitionMessage(messageId, { status: 'failed', errorMsg });
    return 'failed';
  } finally {
    mediaInProgressIds.delete(messageId);
  }
}

const isActionOfType = (action: { type: string }, type: MediaType): action is MediaAction =>
  action.type === type;

/**
 * Repeats the recognition from the first step that has not succeeded yet. Rejects if a step fails.
 */
async function continueRecognition(
  messageId: string,
  action: MediaAction,
  input: RecognitionRetryInput,
): Promise<RecognitionRetryOutcome> {
  const { type } = action;
  const { updateRecognitionMessage: updateMessage } = input;
  const waitForResult = async (jobId: string): Promise<RecognitionRetryOutcome> => {
    const isRecognized = await input.pollRecognitionResult(jobId, messageId, type);
    return isRecognized ? 'recognized' : 'failed';
  };

  // 1. If a recognition job was already started, wait for that job, since it is paid for.
  const knownJobId = action.type === 'user_image' ? action.imageId : action.voiceId;
  if (knownJobId) {
    await updateMessage(messageId, { status: 'recognizing', errorMsg: undefined });
    return waitForResult(knownJobId);
  }

  // 2. If there is no job yet, begin with the file on this device.
  const uri = getMediaUri(action);
  const hasFile = uri ? await checkLocalFileExists(uri).catch(() => false) : false;
  if (!uri || !hasFile) {
    toast.error(i18n.t(MEDIA_KINDS[type].texts.fileMissingOnRetry));
    return 'skipped';
  }

  // 3. Images must pass moderation before the upload.
  let file: UploadedFile | undefined;
  if (action.type === 'user_image' && action.auditPending) {
    await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
    const checked = await sendRedrawnImage(uri, checkImage);
    if (!checked.success) {
      await rejectImage(messageId, input);
      return 'failed';
    }
    await updateMessage(messageId, { auditPending: false });
    file = checked.file;
  }
  const jobId = await input.uploadAndRecognize(uri, messageId, type, file);
  return waitForResult(jobId);
}

/**
 * Shows a toast that moderation has refused the image. In a 1:1 chat, also removes the message. In
 * a group, marks the message as failed instead.
 */
async function rejectImage(
  messageId: string,
  { updateRecognitionMessage: updateMessage, removeLocalMessage }: RecognitionInput,
): Promise<void> {
  if (removeLocalMessage) {
    discardRefusedImage(messageId, removeLocalMessage);
    return;
  }
  const errorMsg = i18n.t(IMAGE_REFUSED_KEY);
  await updateMessage(messageId, { status: 'failed', errorMsg });
  toast.error(errorMsg);
}
