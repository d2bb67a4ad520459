import { rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { uploadAudioFile } from '@/core/uploads';
import { resolveVoiceAssetMimeType, type VoiceFile } from '../service/fileTypes';
import { voiceApi } from '../service/voiceApi';
import { waitForClonedVoice } from './waitForClonedVoice';

/**
 * The result of a clone job. The server deletes the voice unless the user saves it under a name.
 */
export interface ClonedVoice {
  jobId: string;
  voiceId: string;
  previewUrl: string;
}

/** The timeout and the interval for polling a clone job, in milliseconds. */
const CLONE_POLL_TIMING = { maxTime: 40_000, interval: 3000 };

/**
 * Uploads a recording, and waits until the server has cloned a voice from it. Rejects if a step
 * fails or the signal is aborted.
 */
export async function cloneVoice(file: VoiceFile, signal: AbortSignal): Promise<ClonedVoice> {
  const mimeType = resolveVoiceAssetMimeType(file);
  const upload = await rejectIfAborted(
    signal,
    uploadAudioFile(file.uri, file.name ?? 'voice', mimeType),
  );
  if (!upload.success) throw new Error('上传音频文件失败');
  const { id } = await rejectIfAborted(signal, voiceApi.uploadAsync(upload.file));
  const options = { id, signal, ...CLONE_POLL_TIMING };
  const voice = await waitForClonedVoice(voiceApi.getCloneResult, options, i18n.t);
  return { jobId: id, voiceId: voice.voiceId, previewUrl: voice.previewAudioUrl };
}
