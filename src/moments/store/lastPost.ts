import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { momentDraftAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { createCrashSafeCopy } from '@/platform/durable-storage';
import { addMoment, findMoment } from './momentList';

/**
 * A copy of the last post, which protects the post from a crash: browsers write the feed to the
 * disk with a delay of some seconds. The copy is kept after a sign-out, because a crash may also
 * sign the user out. It contains the author's id, so that other users do not get the post.
 */
const lastPostCrashCopy = createCrashSafeCopy('last_post');

/** Resolves when the copy is on the disk, where a crash cannot delete it. Never rejects. */
export const saveLastPostCopy = (moment: MomentItem): Promise<void> =>
  lastPostCrashCopy.write(JSON.stringify(moment));

export const deleteLastPostCopy = (): void => void lastPostCrashCopy.write(null);

/**
 * Adds the last post to the feed again if the post was lost in a crash. Rejects if the copy cannot
 * be read.
 */
export async function restoreLostPost(): Promise<void> {
  const signal = getSessionSignal();
  const text = await lastPostCrashCopy.readNewer();
  if (!text || signal.aborted) return;
  // The cast is safe, because only `saveLastPostCopy` writes this text, and always as a whole.
  const moment = JSON.parse(text) as MomentItem;
  if (moment.userId !== getUserId()) return;
  // Write the copy again to mark it as restored, even if the feed still contains the post.
  // Otherwise, the next start of the app would restore the post again, although the user may have
  // deleted it by then. Do not wait for the disk, because a crash before that only repeats the
  // restoration.
  void saveLastPostCopy(moment);
  if (findMoment(moment.id)) return;
  addMoment(moment);
  // The crash may also have undone the deletion of the draft. If the draft still contains the
  // post's text, clear the draft again.
  if (store.get(momentDraftAtom)?.content.trim() === moment.content) {
    store.set(momentDraftAtom, null);
  }
}
