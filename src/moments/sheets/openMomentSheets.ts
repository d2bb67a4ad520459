import { getUserId } from '@/core/profile';
import { atomStore, ModalIds, sharedModals, tempSelectedFriendsAtom } from '@/core/state';
import type { MomentComment, MomentItem } from '@/model';

// The focused screen must render `MomentActionSheets`, which contains the opened sheets.

export const openMomentOptions = (moment: MomentItem): void =>
  sharedModals.show(ModalIds.momentOptions, { moment });

export const openCommentOptions = (moment: MomentItem, comment: MomentComment): void =>
  sharedModals.show(ModalIds.commentOptions, { moment, commentId: comment.id });

/**
 * Opens the text field for a comment on the moment, or for a reply to `comment`. If the user has
 * written `comment`, opens its options instead.
 */
export function openCommentField(moment: MomentItem, comment?: MomentComment): void {
  if (comment && comment.userId === getUserId()) openCommentOptions(moment, comment);
  else sharedModals.show(ModalIds.momentsComment, { moment, replyTo: comment?.id });
}

/** Opens the sheet in which the user chooses who can see a post. No button calls this yet. */
export function openVisibilitySheet(moment: MomentItem): void {
  // Pass the selected friends to the screen on which the user can change them.
  atomStore.set(tempSelectedFriendsAtom, moment.selectedFriends ?? []);
  sharedModals.dismiss(ModalIds.momentOptions);
  sharedModals.show(ModalIds.visibilityOptions, { moment });
}
