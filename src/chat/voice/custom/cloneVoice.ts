import { i18n } from '@/core/i18n';
import { uploadAudioFile } from '@/core/uploads';
import { resolveVoiceAssetMimeType, type VoiceFile } from '../service/fileTypes';
import { voiceApi } from '../service/voiceApi';
import { pollCloneJob } from './pollCloneJob';

/** A finished job. It becomes one of the user's voices when it is saved under a name. */
export interface ClonedVoice {
  jobId: string;
  voiceId: string;
  previewUrl: string;
}

const TIMING = { maxTime: 40_000, interval: 3000 };

/** Has the server make a voice of a recording. The signal ends it after the current step. */
export async function cloneVoice(
  file: VoiceFile,
  signal: AbortSignal,
): Promise<ClonedVoice | undefined> {
  const type = resolveVoiceAssetMimeType(file);
  const upload = await uploadAudioFile(file.uri, file.name ?? 'voice', type);
  if (signal.aborted) return undefined;
  if (!upload.success) throw new Error('上传音频文件失败');
  const { id } = await voiceApi.uploadAsync(upload.file);
  if (signal.aborted) return undefined;
  const options = { id, ...TIMING, signal };
  const result = await pollCloneJob(voiceApi.getCloneResult, options, i18n.t);
  return (
    result && {
      jobId: id,
      voiceId: result.voiceId ?? '',
      previewUrl: result.previewAudioUrl ?? '',
    }
  );
}
