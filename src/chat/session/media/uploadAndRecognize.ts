import { getSessionSignal, throwIfAborted } from '@/core/events';
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaProcessingConfig';
import type {
  MediaMessageIdAndType,
  MediaToTextConverterOptions,
  MediaType,
  StoredMediaFile,
} from './types';

interface MediaFile {
  /** The URI of the file on this device. */
  uri: string;
  /**
   * The storage server's record of the file. Set if the file was already uploaded for moderation,
   * so that the file is not uploaded again.
   */
  uploaded?: StoredMediaFile;
}

/**
 * Starts the job that converts an image or a recording to text, and resolves to the job's id. If
 * this function rejects, the caller must mark the message as failed.
 *
 * Stores the progress in the message, so that a retry after a restart can continue the job.
 */
export async function uploadAndRecognize(
  { updateRecognitionMessage, refetchAssets, languageCode }: MediaToTextConverterOptions,
  { id: messageId, type }: MediaMessageIdAndType,
  { uri, uploaded }: MediaFile,
): Promise<string> {
  const { submit, jobField, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const signal = getSessionSignal();
  await updateRecognitionMessage(messageId, { status: 'uploading', errorMsg: undefined });
  const file = uploaded ?? (await uploadMediaFile(uri, type));
  await updateRecognitionMessage(messageId, { status: 'uploading', qiniuUrl: file.key });
  // The job costs money, so stop after a sign-out: the next user must not pay for it. If the app
  // closes before the job's id is stored, a retry costs nothing, because the server returns the
  // same job for the same message.
  throwIfAborted(signal);
  const job = await submit(file, { uri, messageId, languageCode });
  if (!job?.id) throw new Error(textKeys.notSubmitted);
  await updateRecognitionMessage(messageId, { [jobField]: job.id, status: 'recognizing' });
  refetchAssets();
  return job.id;
}

async function uploadMediaFile(uri: string, type: MediaType): Promise<StoredMediaFile> {
  const { upload, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const response = await upload(uri);
  if (!response?.success || !response.file) throw new Error(textKeys.notUploaded);
  return response.file;
}
