import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import type { MomentItem } from '@/model';
import { createCrashSafeBackupStorage } from '@/platform/durable-storage';
import { clearMomentDraftMatching } from './momentDraft';
import { addMoment, findMoment } from './momentList';

/**
 * A copy of the user's latest moment. Browsers save the feed only after some seconds, so a crash
 * could lose the moment. Keep the copy after a sign-out, because a crash may also sign the user
 * out.
 */
const latestMomentBackup = createCrashSafeBackupStorage('last_post');

/**
 * Saves a copy of a new moment, so that a crash cannot delete the moment. Resolves when the copy is
 * on the disk. Never rejects.
 */
export const backUpLatestMoment = (moment: MomentItem): Promise<void> =>
  latestMomentBackup.writeCopy(JSON.stringify(moment));

export const deleteLatestMomentBackup = (): void => void latestMomentBackup.writeCopy(null);

/**
 * Adds the user's latest moment to the feed again if it was lost because the browser crashed before
 * it had saved the feed. Otherwise, does nothing. Rejects if the copy of the moment cannot be read.
 */
export async function restoreLatestMoment(): Promise<void> {
  const signal = getSessionSignal();
  // The copy is newer than the feed only if a crash has undone the latest changes of the feed.
  const newerCopy = await latestMomentBackup.readNewerCopy();
  if (!newerCopy?.value || signal.aborted) return;
  // The cast is safe, because only `backUpLatestMoment` writes this text.
  const moment = JSON.parse(newerCopy.value) as MomentItem;
  if (moment.userId !== getUserId()) return;
  // Save the copy again, so that it no longer counts as newer than the feed. Otherwise, the next
  // start would restore the moment even if the user had deleted it. Do not delete the copy, because
  // the browser may crash again.
  void backUpLatestMoment(moment);
  if (findMoment(moment.id)) return;
  addMoment(moment);
  // The crash may also have undone the deletion of this moment's draft, so clear the draft again.
  clearMomentDraftMatching(moment.content);
}
