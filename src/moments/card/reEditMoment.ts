import { router } from 'expo-router';
import { momentDraftAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { deleteMoment } from '../store';

/** Takes a moment whose picture failed back to where it was written. */
export function reEditMoment({
  id,
  content,
  image,
  visibility,
  selectedFriends,
}: MomentItem): void {
  // In this order the words are in one place at least, whatever happens in between.
  store.set(momentDraftAtom, { content, image: image ?? null, visibility, selectedFriends });
  deleteMoment(id);
  router.push('/moments/create');
}
