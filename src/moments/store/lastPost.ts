import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { momentDraftAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { createCrashCopyOf } from '@/platform/durable-storage';
import { addMoment, findMoment } from './momentList';

/**
 * A copy of the last post. Browsers write the feed to the disk with a delay of some seconds, so a
 * crash could lose the post. The copy is kept after a sign-out, because a crash may also sign the
 * user out. It contains the author's id, so that other users do not get it.
 */
const lastPostCrashCopy = createCrashCopyOf('last_post');

/** Resolves when the post is safe from a crash. */
export const savePostCopy = (moment: MomentItem): Promise<void> =>
  lastPostCrashCopy.write(JSON.stringify(moment));

export const deletePostCopy = (): void => void lastPostCrashCopy.write(null);

/**
 * Adds the last post to the feed again if a crash has removed it. Rejects if the copy cannot be
 * read.
 */
export async function restoreLostPost(): Promise<void> {
  const signal = getSessionSignal();
  const text = await lastPostCrashCopy.readNewer();
  if (!text || signal.aborted) return;
  const moment = JSON.parse(text) as MomentItem;
  if (moment.userId !== getUserId()) return;
  // Write the copy again, so that it does not count as lost any more. Otherwise the post would
  // return after the user has deleted it.
  void savePostCopy(moment);
  if (findMoment(moment.id)) return;
  addMoment(moment);
  // The crash has also restored the draft of the post, so clear it.
  if (store.get(momentDraftAtom)?.content.trim() === moment.content) {
    store.set(momentDraftAtom, null);
  }
}
