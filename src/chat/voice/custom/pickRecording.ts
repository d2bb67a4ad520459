import { Keyboard } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { pickDocument } from '@/platform/documents';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { isVoiceUploadAssetSupported, type VoiceFile } from '../service/fileTypes';
import { VOICE_UPLOAD_MAX_SIZE_BYTES, VOICE_UPLOAD_MAX_SIZE_MB } from '../service/uploadLimits';

export const trackUploadFailure = (content: string): void =>
  sensorTrack.track('upload_voice_failed', { content_info: { content } });

/** The picker has made a copy, which would stay in memory or in the cache. */
export const forgetRecording = ({ uri }: VoiceFile): void =>
  void files.delete(uri).catch(() => undefined);

function findFault(file: VoiceFile): string | undefined {
  if ((file.size ?? 0) > VOICE_UPLOAD_MAX_SIZE_BYTES) {
    return i18n.t('文件大小不能超过 {{size}}MB', { size: VOICE_UPLOAD_MAX_SIZE_MB });
  }
  return isVoiceUploadAssetSupported(file)
    ? undefined
    : i18n.t('该文件格式暂不支持，请在帮助页查看支持的文件格式');
}

/** Lets the user choose a recording; nothing when none was chosen or it will not do. */
export async function pickRecording(): Promise<VoiceFile | undefined> {
  Keyboard.dismiss();
  sensorTrack.click('upload_voice_click');
  try {
    const file = await pickDocument();
    const fault = file && findFault(file);
    if (!fault) return file;
    forgetRecording(file);
    toast.error(fault);
    trackUploadFailure(fault);
  } catch (error) {
    const { message } = error as Partial<Error>;
    toast.error(message || i18n.t('选择文件失败'));
    trackUploadFailure(message || '选择音频文件失败');
  }
  return undefined;
}
