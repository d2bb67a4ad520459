import { pollRecognitionResult } from './pollRecognitionResult';
import { retryFailedMediaRecognition } from './retryFailedMediaRecognition';
import type { MediaToTextConverter, MediaToTextConverterOptions } from './types';
import { uploadAndRecognize } from './uploadAndRecognize';

/** Returns the functions that upload a chat's images and recordings and convert them to text. */
export const createMediaToTextConverter = (
  input: MediaToTextConverterOptions,
): MediaToTextConverter => ({
  uploadAndRecognize: (uri, messageId, type, uploaded) =>
    uploadAndRecognize(input, { id: messageId, type }, { uri, uploaded }),
  pollRecognitionResult: (jobId, messageId, type) =>
    pollRecognitionResult(input, { id: messageId, type }, jobId),
  retryRecognition: (messageId, type) =>
    retryFailedMediaRecognition(input, { id: messageId, type }),
});
