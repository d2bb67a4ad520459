import { getFileExtension } from '@/core/uploads';
import type { UserVoiceAction } from '@/model';
import type { Recording } from '@/platform/audio';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';

/** In bytes: less is no speech, and more cannot be written down. */
const SMALLEST = 100;
const LARGEST = 3 * 1024 * 1024;

const remove = (uri: string) => files.delete(uri).catch(() => undefined);

export const discardRecording = async (recording?: Recording): Promise<void> => {
  if (recording) await remove(recording.uri);
};

/** Puts a recording where it stays, as the message that it becomes. */
export async function keepRecording(recording?: Recording): Promise<UserVoiceAction> {
  if (!recording) throw new Error('Nothing was recorded');
  const name = `user-voice-${createId()}.${getFileExtension(recording.uri)}`;
  const url = files.documentsDirectory + name;
  await files.copy(recording.uri, url);
  await discardRecording(recording);
  const { size = 0 } = await files.getInfo(url);
  if (size < SMALLEST || size > LARGEST) {
    await remove(url);
    throw new Error(`A recording of ${size} bytes`);
  }
  const duration = Math.ceil(recording.duration / 1000);
  return { type: 'user_voice', url, completion: '', duration };
}
