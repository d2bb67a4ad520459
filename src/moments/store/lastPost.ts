import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { MomentItem } from '@/model';
import { createCrashBackupStorageIfNeeded } from '@/platform/durable-storage';
import { clearMomentDraftMatching } from './momentDraft';
import { addMoment, findMoment } from './momentList';

/**
 * A copy of the user's last post. Browsers write the feed to the disk only after some seconds, so a
 * crash could lose the post. The copy is kept after a sign-out, because a crash may also sign the
 * user out. It contains the author's id, so that it is not restored for other users.
 */
const latestMomentBackup = createCrashBackupStorageIfNeeded('last_post');

/**
 * Saves a copy of a new post, so that a crash cannot delete the post. Resolves when the copy is on
 * the disk. Never rejects.
 */
export const backUpLatestMoment = (moment: MomentItem): Promise<void> =>
  latestMomentBackup.write(JSON.stringify(moment));

export const deleteLatestMomentBackup = (): void => void latestMomentBackup.write(null);

/**
 * Adds the user's last post to the feed again if it was lost because the browser crashed before it
 * had saved the feed. Rejects if the copy of the post cannot be read.
 */
export async function restoreLatestMoment(): Promise<void> {
  const signal = getSessionSignal();
  const text = await latestMomentBackup.readNewer();
  if (!text || signal.aborted) return;
  // The cast is safe, because only `backUpLatestMoment` writes this text.
  const moment = JSON.parse(text) as MomentItem;
  if (moment.userId !== getUserId()) return;
  // Save the copy again, which marks it as restored. Otherwise, a post that the user deletes now
  // would return at the next start. Do not wait for the disk, because restoring the post twice does
  // no harm.
  void backUpLatestMoment(moment);
  if (findMoment(moment.id)) return;
  addMoment(moment);
  // The crash may also have restored the draft of this post, so clear the draft again.
  clearMomentDraftMatching(moment.content);
}
