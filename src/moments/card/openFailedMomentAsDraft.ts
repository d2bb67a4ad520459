import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { atomStore, momentDraftAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { deleteMoment, deleteMomentImageIfUnused, findMoment } from '../store';
import { isPostingMomentAtom } from '../store/momentDraft';

function moveToDraft({ id, content, image, visibility, selectedFriends }: MomentItem): void {
  const before = atomStore.get(momentDraftAtom);
  // Save the draft before deleting the moment. Otherwise a crash between the two steps could lose
  // the text.
  atomStore.set(momentDraftAtom, { content, image: image ?? null, visibility, selectedFriends });
  deleteMoment(id);
  if (before?.image !== image) deleteMomentImageIfUnused(before?.image);
  router.push('/moments/create');
}

/**
 * Turns a moment whose image could not be posted into a draft again, and opens this draft. Asks the
 * user before replacing another draft.
 */
export function openFailedMomentAsDraft(moment: MomentItem): void {
  if (atomStore.get(isPostingMomentAtom)) {
    toast(i18n.t('发布中...'), { id: 'posting-moment' });
    return;
  }
  if (!atomStore.get(momentDraftAtom)) {
    moveToDraft(moment);
    return;
  }
  const replace = () => {
    // Another press may have already moved the moment to the draft.
    if (findMoment(moment.id)) moveToDraft(moment);
  };
  showAlert(i18n.t('替换草稿？'), i18n.t('您还有一条没有发布的动态。重新编辑这条会取代它。'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('替换'), style: 'destructive', onPress: replace },
  ]);
}
