import { getFileExtension } from '@/core/uploads';
import type { UserVoiceMessageContent } from '@/model';
import type { Recording } from '@/platform/audio';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';

/**
 * The size limits of a recording's file. Smaller files contain no speech, and larger files cannot
 * be transcribed.
 */
const MIN_RECORDING_BYTES = 100;
const MAX_RECORDING_BYTES = 3 * 1024 * 1024;

/** Never rejects: a file that cannot be deleted only takes up space. */
const deleteFile = (uri: string) => files.delete(uri).catch(() => undefined);

/** Deletes the file of a recording. Never rejects. */
export const deleteRecording = ({ uri }: Recording): Promise<void> => deleteFile(uri);

/**
 * Moves a recording from the cache to permanent storage. Resolves to the content of its voice
 * message. Rejects if the file is too small, too large or cannot be stored.
 */
export async function storeRecordingAndBuildMessage(
  recording: Recording,
): Promise<UserVoiceMessageContent> {
  const name = `user-voice-${createId()}.${getFileExtension(recording.uri)}`;
  const url = files.documentsDirectory + name;
  await files.copy(recording.uri, url);
  await deleteRecording(recording);
  const { size = 0 } = await files.getInfo(url);
  if (size < MIN_RECORDING_BYTES || size > MAX_RECORDING_BYTES) {
    await deleteFile(url);
    throw new Error(`The recording has ${size} bytes`);
  }
  const duration = Math.ceil(recording.duration / 1000);
  return { type: 'user_voice', url, completion: '', duration };
}
