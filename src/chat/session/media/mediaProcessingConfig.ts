import {
  getAiImageUnderstandResult,
  getAiVoiceUnderstandResult,
  ImageUsage,
  postAiImageUnderstand,
  postAiVoiceUnderstand,
  type AiJobDetails,
} from '@/ai';
import {
  getFileExtension,
  uploadAudioFile,
  uploadImage,
  type UploadResponse,
} from '@/core/uploads';
import { getSoundPath } from '@/platform/audio';
import { getImageDescriptionLanguagePrompt } from './getImageDescriptionLanguagePrompt';
import { prepareAndUploadImage } from './prepareImageForUpload';
import type { MediaType, StoredMediaFile } from './types';

interface MediaToConvertToText {
  uri: string;
  messageId: string;
  /** The role's language, in which images are described. */
  languageCode?: string;
}

interface MediaProcessingConfig {
  upload: (uri: string) => Promise<UploadResponse>;
  /** Starts a job that turns an uploaded file into text, in the role's language. */
  submit: (
    file: StoredMediaFile,
    source: MediaToConvertToText,
  ) => Promise<{ id?: string } | undefined>;
  getResult: (jobId: string) => Promise<AiJobDetails>;
  /** The field of the message's content in which the job's id is stored. */
  jobField: 'imageId' | 'voiceId';
  /** The media type in the names of analytics events. */
  name: 'image' | 'voice';
  /**
   * The translation keys of the error messages that the user sees. Some errors are thrown with such
   * a key as their `message`, and `getFailureMessage` translates it.
   */
  textKeys: {
    notUploaded: string;
    notSubmitted: string;
    notUnderstood: string;
    notSent: string;
    refused: string;
    fileMissingOnSend: string;
    fileMissingOnRetry: string;
  };
}

const VOICE_FILE_EXTENSIONS = ['aac', 'wav', 'm4a', 'mp3', 'webm'];

/**
 * Returns the content type that the server expects for a recording. Some of these types, such as
 * "audio/m4a", are not registered with IANA, but do not replace them.
 */
function getAudioContentType(uri: string): string {
  const extension = getFileExtension(uri).toLowerCase();
  return `audio/${VOICE_FILE_EXTENSIONS.includes(extension) ? extension : 'aac'}`;
}

/** How images and recordings are uploaded and converted to text. */
export const MEDIA_PROCESSING_CONFIG_BY_TYPE: Record<MediaType, MediaProcessingConfig> = {
  user_image: {
    upload: (uri) => prepareAndUploadImage(uri, uploadImage),
    submit: (file, { languageCode, messageId }) =>
      postAiImageUnderstand(
        file,
        ImageUsage.Chat,
        getImageDescriptionLanguagePrompt(languageCode),
        messageId,
      ),
    getResult: getAiImageUnderstandResult,
    jobField: 'imageId',
    name: 'image',
    textKeys: {
      notUploaded: '图片上传失败',
      notSubmitted: '图片识别任务创建失败',
      notUnderstood: '图片识别失败',
      notSent: '图片发送失败',
      refused: '内容暂不符合发布要求，换张图试试吧',
      fileMissingOnSend: '图片丢失',
      fileMissingOnRetry: '图片丢失，无法重试',
    },
  },
  user_voice: {
    upload: (uri) => uploadAudioFile(uri, getSoundPath(uri), getAudioContentType(uri)),
    submit: (file, { uri, messageId }) =>
      postAiVoiceUnderstand(file, getFileExtension(uri), messageId),
    getResult: getAiVoiceUnderstandResult,
    jobField: 'voiceId',
    name: 'voice',
    textKeys: {
      notUploaded: '语音上传失败',
      notSubmitted: '语音识别任务创建失败',
      notUnderstood: '语音识别失败',
      notSent: '语音发送失败',
      refused: '内容暂不符合发布要求,换个说法试试吧',
      fileMissingOnSend: '语音丢失',
      fileMissingOnRetry: '语音文件丢失，无法重试',
    },
  },
};
