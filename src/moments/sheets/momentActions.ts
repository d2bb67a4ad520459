import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, momentsNotificationsAtom } from '@/core/state';
import type { MomentAudienceMember, MomentItem, MomentVisibility } from '@/model';
import { toast } from '@/platform/toast';
import { deleteMoment, updateMoment } from '../store';

const SHORT_TOAST_OPTIONS = { duration: 1000 };

export function deleteMomentWithToast({ id }: MomentItem): void {
  deleteMoment(id);
  sensorTrack.click('delete_personal_update', { content_info: { id, type: 'PERSONAL_UPDATE' } });
  toast.success(i18n.t('动态已删除'), SHORT_TOAST_OPTIONS);
}

/** Deletes a comment and its notifications. Replies to the comment stay. */
export function deleteComment({ id }: MomentItem, commentId: string): void {
  updateMoment(id, ({ comments = [] }) => ({
    comments: comments.filter((comment) => comment.id !== commentId),
  }));
  atomStore.set(momentsNotificationsAtom, (notifications) =>
    notifications.filter((notification) => notification.commentId !== commentId),
  );
  toast.success(i18n.t('评论已删除'), SHORT_TOAST_OPTIONS);
}

/** Changes who can see a post. Stores `friends` only if the post is limited to selected friends. */
export function changeMomentVisibility(
  { id }: MomentItem,
  visibility: MomentVisibility,
  friends: MomentAudienceMember[],
): void {
  updateMoment(id, () => ({
    visibility,
    selectedFriends: visibility === 'selected' ? friends : [],
  }));
  toast.success(i18n.t('可见范围已更新'), SHORT_TOAST_OPTIONS);
}
