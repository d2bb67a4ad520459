import { getSessionSignal } from '@/core/events';
import { getUserId } from '@/core/profile';
import { momentDraftAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { keepThroughCrashes } from '@/platform/durable-storage';
import { addMoment, findMoment } from './momentList';

/**
 * A browser brings the feed to the disk some seconds after a post, and may crash before. The copy
 * knows its author, so it stays when the session ends: a crash can make the author sign in anew.
 */
const copy = keepThroughCrashes('last_post');

/** Resolves when a crash can no longer take the post away. */
export const keepPost = (moment: MomentItem): Promise<void> => copy.write(JSON.stringify(moment));

export const forgetLastPost = (): void => void copy.write(null);

/** Puts a post that a crash has taken back into the feed. */
export async function restoreLostPost(): Promise<void> {
  const signal = getSessionSignal();
  const text = await copy.readNewer();
  if (!text || signal.aborted) return;
  const moment = JSON.parse(text) as MomentItem;
  if (moment.userId !== getUserId()) return;
  // Kept anew, or it would come back after the user has deleted it.
  void keepPost(moment);
  if (findMoment(moment.id)) return;
  addMoment(moment);
  // The crash has brought back the draft as well.
  if (store.get(momentDraftAtom)?.content.trim() === moment.content) {
    store.set(momentDraftAtom, null);
  }
}
