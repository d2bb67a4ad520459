import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { momentDraftAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { deleteMoment, findMoment, forgetMomentPicture } from '../store';

function moveToDraft({ id, content, image, visibility, selectedFriends }: MomentItem): void {
  const before = store.get(momentDraftAtom);
  // In this order the words are in one place at least, whatever happens in between.
  store.set(momentDraftAtom, { content, image: image ?? null, visibility, selectedFriends });
  deleteMoment(id);
  if (before?.image !== image) forgetMomentPicture(before?.image);
  router.push('/moments/create');
}

/** Takes a moment whose picture failed back to where it was written. */
export function reEditMoment(moment: MomentItem): void {
  if (!store.get(momentDraftAtom)) {
    moveToDraft(moment);
    return;
  }
  const replace = () => {
    // Another press may have taken it already.
    if (findMoment(moment.id)) moveToDraft(moment);
  };
  showAlert(i18n.t('替换草稿？'), i18n.t('您还有一条没有发布的动态。重新编辑这条会取代它。'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('替换'), style: 'destructive', onPress: replace },
  ]);
}
