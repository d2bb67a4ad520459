import { startSessionWork } from '@/core/events';
import { getUserId } from '@/core/profile';
import { momentDraftAtom, store } from '@/core/state';
import { endWithAccount } from '@/core/state/accountState';
import type { MomentItem } from '@/model';
import { keepThroughCrashes } from '@/platform/durable-storage';
import { addMoment, findMoment } from './momentList';

/** A browser brings the feed to the disk some seconds after a post, and may crash before. */
const copy = keepThroughCrashes('last_post');
endWithAccount(() => void copy.write(null));

export const keepPost = (moment: MomentItem): void => void copy.write(JSON.stringify(moment));

/** Puts a post that a crash has taken back into the feed. */
export async function restoreLostPost(): Promise<void> {
  const { isOutlived } = startSessionWork();
  const text = await copy.readNewer();
  if (!text || isOutlived()) return;
  const moment = JSON.parse(text) as MomentItem;
  if (moment.userId !== getUserId() || findMoment(moment.id)) return;
  addMoment(moment);
  keepPost(moment);
  // The crash has brought back the draft as well.
  if (store.get(momentDraftAtom)?.content.trim() === moment.content) {
    store.set(momentDraftAtom, null);
  }
}
