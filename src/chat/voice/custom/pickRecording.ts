import { Keyboard } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { pickDocument } from '@/platform/documents';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { isVoiceUploadAssetSupported, type VoiceFile } from '../service/fileTypes';
import { VOICE_UPLOAD_MAX_SIZE_BYTES, VOICE_UPLOAD_MAX_SIZE_MB } from '../service/uploadLimits';
import { showVoiceUploadErrorToast, trackVoiceUploadFailure } from './voiceUploadFailure';

/**
 * Deletes the file picker's copy of a recording. Otherwise the copy would stay in the browser's
 * memory or in the phone's cache.
 */
export const deletePickedRecording = ({ uri }: VoiceFile): void =>
  void files.delete(uri).catch(() => undefined);

/**
 * Returns the reason why the file cannot be uploaded, in the user's language. Returns undefined if
 * the file can be uploaded.
 */
function findVoiceUploadProblem(file: VoiceFile): string | undefined {
  if ((file.size ?? 0) > VOICE_UPLOAD_MAX_SIZE_BYTES) {
    return i18n.t('文件大小不能超过 {{size}}MB', { size: VOICE_UPLOAD_MAX_SIZE_MB });
  }
  return isVoiceUploadAssetSupported(file)
    ? undefined
    : i18n.t('该文件格式暂不支持，请在帮助页查看支持的文件格式');
}

/**
 * Opens the file picker for recordings. Resolves to undefined if the user cancels or the file
 * cannot be used. If the file cannot be used, a toast shows the reason.
 */
export async function pickRecording(): Promise<VoiceFile | undefined> {
  Keyboard.dismiss();
  sensorTrack.click('upload_voice_click');
  try {
    const file = await pickDocument();
    if (!file) return undefined;
    const problem = findVoiceUploadProblem(file);
    if (problem) {
      deletePickedRecording(file);
      showVoiceUploadErrorToast(problem);
      return undefined;
    }
    return file;
  } catch (error) {
    // The message comes from the system's file picker, and may name the problem.
    const message = error instanceof Error ? error.message : '';
    toast.error(message || i18n.t('选择文件失败'));
    trackVoiceUploadFailure(message || '选择音频文件失败');
    return undefined;
  }
}
