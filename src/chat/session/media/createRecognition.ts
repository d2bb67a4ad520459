import {
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  getFailureWords,
  isAuditRejectError,
  isBusinessError,
  mediaInWorkIds,
  pollResult,
} from '@/ai';
import { FINAL_ANSWERS, isRefused, tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { readContent, type LocalMessage } from '@/model';
import { checkLocalFileExists } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { withDrawn } from './drawPicture';
import { getMediaFile, MEDIA_KINDS } from './mediaKinds';
import { dropPicture } from './pictureCopies';
import type { MediaAction, MediaChanges, MediaType, Recognition, UploadedFile } from './types';

export interface RecognitionInput {
  /** The one writer of such a message's content. */
  updateRecognitionMessage: (messageId: string, changes: MediaChanges) => Promise<void>;
  /** Asks for the balance again. */
  refetchAssets: () => unknown;
  /** Has the role answer a message that it can understand now. */
  handleGenerateWithReplyMode: (message: LocalMessage) => unknown;
  /** What the role speaks. */
  languageCode?: string;
  /** Takes away a message that may not be sent. Without it the message stays as a failure. */
  removeLocalMessage?: (messageId: string) => void;
}

export const REFUSED_IMAGE = '图片包含敏感内容，请重新选择';

const POLLING = { maxTime: IMAGE_POLL_MAX_TIME, interval: IMAGE_POLL_INTERVAL };

async function upload(uri: string, type: MediaType): Promise<UploadedFile> {
  const { upload: send, texts } = MEDIA_KINDS[type];
  const reply = await send(uri);
  if (!reply?.success || !reply.file) throw new Error(texts.notUploaded);
  return reply.file;
}

/** Some verdicts come without a reason, or with one that only developers understand. */
const isBareVerdict = (error: unknown): boolean =>
  isAuditRejectError(error) || (isBusinessError(error) && !error.message);

const isMedia = (action: { type: string }, type: MediaType): action is MediaAction =>
  action.type === type;

/**
 * Has pictures and recordings of the user put into words. How far that is stands in the message
 * itself, so that it goes on when the chat is closed, and can be taken up again.
 */
export function createRecognition({
  updateRecognitionMessage: write,
  refetchAssets,
  handleGenerateWithReplyMode,
  languageCode,
  removeLocalMessage,
}: RecognitionInput): Recognition {
  async function uploadAndRecognize(
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: UploadedFile,
  ): Promise<string> {
    const { submit, jobField, texts } = MEDIA_KINDS[type];
    await write(messageId, { status: 'uploading', errorMsg: undefined });
    const file = uploaded ?? (await upload(uri, type));
    await write(messageId, { status: 'uploading', qiniuUrl: file.key });
    const jobId = (await submit(file, { uri, messageId, languageCode }))?.id;
    if (!jobId) throw new Error(texts.notSubmitted);
    await write(messageId, { [jobField]: jobId, status: 'recognizing' });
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
      const completion = await pollResult(getResult, { ...POLLING, id: jobId });
      await write(messageId, { status: 'completed', completion });
      if (type === 'user_image') void dropPicture(messageId);
      return true;
    } catch (error) {
      if (signal.aborted) return false;
      const errorMsg = isBareVerdict(error)
        ? i18n.t(texts.refused)
        : getFailureWords(error, texts.notUnderstood);
      // A job that has ended would only fail again; one that still runs is paid for.
      const hasEnded = isBusinessError(error) || isRefused(error, FINAL_ANSWERS);
      await write(messageId, {
        status: 'failed',
        errorMsg,
        ...(hasEnded && { [jobField]: undefined }),
      });
      tellOnce(error, errorMsg);
      return false;
    }
  }

  /** What moderation lets through, or nothing when it refuses the picture. */
  async function moderate(uri: string, messageId: string): Promise<UploadedFile | undefined> {
    const { success, file } = await withDrawn(uri, checkImage);
    if (success) {
      await write(messageId, { auditPending: false });
      return file;
    }
    const errorMsg = i18n.t(REFUSED_IMAGE);
    if (removeLocalMessage) {
      removeLocalMessage(messageId);
      void dropPicture(messageId);
    } else await write(messageId, { status: 'failed', errorMsg });
    toast.error(errorMsg);
    return undefined;
  }

  async function retry(messageId: string, action: MediaAction): Promise<boolean | undefined> {
    const { type } = action;
    const { texts } = MEDIA_KINDS[type];
    const knownId = action.type === 'user_image' ? action.imageId : action.voiceId;
    if (knownId) {
      await write(messageId, { status: 'recognizing', errorMsg: undefined });
      return pollRecognitionResult(knownId, messageId, type);
    }
    const uri = getMediaFile(action);
    if (!uri || !(await checkLocalFileExists(uri).catch(() => false))) {
      toast.error(i18n.t(texts.lost));
      return undefined;
    }
    let file: UploadedFile | undefined;
    if (action.type === 'user_image' && action.auditPending) {
      await write(messageId, { status: 'uploading', errorMsg: undefined });
      file = await moderate(uri, messageId);
      if (!file) return false;
    }
    const jobId = await uploadAndRecognize(uri, messageId, type, file);
    return pollRecognitionResult(jobId, messageId, type);
  }

  async function retryRecognition(
    messageId: string,
    type: MediaType,
  ): Promise<boolean | undefined> {
    // A second press would pay for a second job.
    if (mediaInWorkIds.has(messageId)) return undefined;
    const signal = getSessionSignal();
    mediaInWorkIds.add(messageId);
    try {
      const message = await MessageRepository.getById(messageId);
      const action = message && readContent(message.content);
      if (!action || !isMedia(action, type)) return undefined;
      const isUnderstood = await retry(messageId, action);
      const understood = isUnderstood ? await MessageRepository.getById(messageId) : null;
      if (understood) handleGenerateWithReplyMode(understood);
      return isUnderstood;
    } catch (error) {
      if (signal.aborted) return undefined;
      const errorMsg = getFailureWords(error, MEDIA_KINDS[type].texts.notUnderstood);
      await write(messageId, { status: 'failed', errorMsg });
      return undefined;
    } finally {
      mediaInWorkIds.delete(messageId);
    }
  }

  return { uploadAndRecognize, pollRecognitionResult, retryRecognition };
}
