import {
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  getFailureMessage,
  isAuditRejectError,
  isFinalJobError,
  mediaInProgressIds,
  pollResult,
} from '@/ai';
import { isRejectedByServer, PERMANENT_ERROR_STATUSES, showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { parseMessageContent, type LocalMessage } from '@/model';
import { checkLocalFileExists } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { sendRedrawnImage } from './redrawImage';
import { getMediaUri, MEDIA_KINDS } from './mediaKinds';
import { deleteImageCopy } from './imageCopies';
import type {
  MediaAction,
  MediaChanges,
  MediaType,
  RecognitionHandlers,
  RetryOutcome,
  UploadedFile,
} from './types';

export interface RecognitionInput {
  /**
   * Changes the content of an image or voice message. All changes must go through this function
   * while the file is being uploaded and converted to text.
   */
  updateRecognitionMessage: (messageId: string, changes: MediaChanges) => Promise<void>;
  /** Refetches the user's balance. */
  refetchAssets: () => unknown;
  /**
   * Requests the role's reply to an image or a recording that was converted to text after a retry.
   */
  handleGenerateWithReplyMode: (message: LocalMessage) => unknown;
  /** The role's language, in which images are described. */
  languageCode?: string;
  /**
   * Removes a message whose image was refused. If absent, the message stays and is marked as
   * failed.
   */
  removeLocalMessage?: (messageId: string) => void;
}

export const IMAGE_REFUSED_KEY = '图片包含敏感内容，请重新选择';

const POLL_TIMING = { maxTime: IMAGE_POLL_MAX_TIME, interval: IMAGE_POLL_INTERVAL };

async function uploadMediaFile(uri: string, type: MediaType): Promise<UploadedFile> {
  const { upload: send, texts } = MEDIA_KINDS[type];
  const reply = await send(uri);
  if (!reply?.success || !reply.file) throw new Error(texts.notUploaded);
  return reply.file;
}

/** Whether the error has no message that users would understand. */
const lacksReadableReason = (error: unknown): boolean =>
  isAuditRejectError(error) || (isFinalJobError(error) && !error.message);

const isActionOfType = (action: { type: string }, type: MediaType): action is MediaAction =>
  action.type === type;

/**
 * Creates functions that upload images and recordings and convert them to text ("recognition"). The
 * progress is stored in the message, so that the work continues when the chat is closed, and can be
 * retried after a restart.
 */
export function createRecognition({
  updateRecognitionMessage: updateMessage,
  refetchAssets,
  handleGenerateWithReplyMode,
  languageCode,
  removeLocalMessage,
}: RecognitionInput): RecognitionHandlers {
  async function uploadAndRecognize(
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: UploadedFile,
  ): Promise<string> {
    const { submit, jobField, texts } = MEDIA_KINDS[type];
    await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
    const file = uploaded ?? (await uploadMediaFile(uri, type));
    await updateMessage(messageId, { status: 'uploading', qiniuUrl: file.key });
    const jobId = (await submit(file, { uri, messageId, languageCode }))?.id;
    if (!jobId) throw new Error(texts.notSubmitted);
    await updateMessage(messageId, { [jobField]: jobId, status: 'recognizing' });
    refetchAssets();
    return jobId;
  }

  async function pollRecognitionResult(
    jobId: string,
    messageId: string,
    type: MediaType,
  ): Promise<boolean> {
    const { getResult, jobField, texts } = MEDIA_KINDS[type];
    const signal = getSessionSignal();
    try {
      const completion = await pollResult(getResult, { ...POLL_TIMING, id: jobId });
      await updateMessage(messageId, { status: 'completed', completion });
      if (type === 'user_image') void deleteImageCopy(messageId);
      return true;
    } catch (error) {
      if (signal.aborted) return false;
      const errorMsg = lacksReadableReason(error)
        ? i18n.t(texts.refused)
        : getFailureMessage(error, texts.notUnderstood);
      // If the job has ended, remove its id, so that a retry starts a new job. Keep the id of a
      // running job, so that a retry waits for it and the user does not pay twice.
      const hasEnded =
        isFinalJobError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
      const failure: MediaChanges = { status: 'failed', errorMsg };
      if (hasEnded) failure[jobField] = undefined;
      await updateMessage(messageId, failure);
      showErrorToast(error, errorMsg);
      return false;
    }
  }

  /**
   * Sends an image to moderation. Resolves to the uploaded file, or to undefined if the image is
   * refused.
   */
  async function moderateImage(uri: string, messageId: string): Promise<UploadedFile | undefined> {
    const { success, file } = await sendRedrawnImage(uri, checkImage);
    if (success) {
      await updateMessage(messageId, { auditPending: false });
      return file;
    }
    const errorMsg = i18n.t(IMAGE_REFUSED_KEY);
    if (removeLocalMessage) {
      removeLocalMessage(messageId);
      void deleteImageCopy(messageId);
    } else {
      await updateMessage(messageId, { status: 'failed', errorMsg });
    }
    toast.error(errorMsg);
    return undefined;
  }

  /**
   * Tries again to upload a failed image or recording and to convert it to text. Continues after
   * the last step that succeeded. Rejects if a step fails.
   */
  async function retry(messageId: string, action: MediaAction): Promise<RetryOutcome> {
    const { type } = action;
    const waitForResult = async (jobId: string): Promise<RetryOutcome> => {
      const isRecognized = await pollRecognitionResult(jobId, messageId, type);
      return isRecognized ? 'recognized' : 'failed';
    };

    // 1. If a recognition job was already started, wait for that job, since it is paid for.
    const knownJobId = action.type === 'user_image' ? action.imageId : action.voiceId;
    if (knownJobId) {
      await updateMessage(messageId, { status: 'recognizing', errorMsg: undefined });
      return waitForResult(knownJobId);
    }

    // 2. Otherwise, start again from the file on this device.
    const uri = getMediaUri(action);
    const hasFile = uri ? await checkLocalFileExists(uri).catch(() => false) : false;
    if (!uri || !hasFile) {
      toast.error(i18n.t(MEDIA_KINDS[type].texts.lost));
      return 'skipped';
    }

    // 3. Images must pass moderation before the upload.
    let file: UploadedFile | undefined;
    if (action.type === 'user_image' && action.auditPending) {
      await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
      file = await moderateImage(uri, messageId);
      if (!file) return 'failed';
    }
    const jobId = await uploadAndRecognize(uri, messageId, type, file);
    return waitForResult(jobId);
  }

  async function retryRecognition(messageId: string, type: MediaType): Promise<RetryOutcome> {
    // Ignore a second press of the retry button, since a second job would cost money.
    if (mediaInProgressIds.has(messageId)) return 'skipped';
    const signal = getSessionSignal();
    mediaInProgressIds.add(messageId);
    try {
      const message = await MessageRepository.getById(messageId);
      const action = message && parseMessageContent(message.content);
      if (!action || !isActionOfType(action, type)) return 'skipped';
      const outcome = await retry(messageId, action);
      if (outcome !== 'recognized') return outcome;
      // Read the message a second time, since it now contains the text of the image or recording.
      const recognized = await MessageRepository.getById(messageId);
      if (recognized) handleGenerateWithReplyMode(recognized);
      return outcome;
    } catch (error) {
      if (signal.aborted) return 'skipped';
      const errorMsg = getFailureMessage(error, MEDIA_KINDS[type].texts.notUnderstood);
      await updateMessage(messageId, { status: 'failed', errorMsg });
      return 'failed';
    } finally {
      mediaInProgressIds.delete(messageId);
    }
  }

  return { uploadAndRecognize, pollRecognitionResult, retryRecognition };
}
