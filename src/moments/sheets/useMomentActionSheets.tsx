import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { getUserId } from '@/core/profile';
import { ModalIds, sharedModals } from '@/core/state';
import type { MomentComment, MomentItem } from '@/model';
import { deleteMomentWithToast } from './momentActions';
import { MomentActionSheets } from './MomentActionSheets';
import { openVisibilitySheet } from './VisibilitySheet';

/**
 * All screens with moments share these modals, so an open modal would also appear on the next
 * screen. Do not add the sheet for a post's visibility, because the user returns to that sheet from
 * the list of friends.
 */
const MODALS_CLOSED_ON_BLUR = [
  ModalIds.momentsComment,
  ModalIds.momentOptions,
  ModalIds.commentOptions,
];

const openMomentOptions = (moment: MomentItem): void =>
  sharedModals.show(ModalIds.momentOptions, { moment });

const openCommentOptions = (moment: MomentItem, comment: MomentComment): void =>
  sharedModals.show(ModalIds.commentOptions, { moment, commentId: comment.id });

/**
 * Opens the text field for a comment on the post, or for a reply to the pressed comment. If the
 * user has pressed one of their own comments, opens the options of this comment instead.
 */
function handleCommentPress(moment: MomentItem, comment?: MomentComment): void {
  if (comment && comment.userId === getUserId()) openCommentOptions(moment, comment);
  else sharedModals.show(ModalIds.momentsComment, { moment, replyTo: comment?.id });
}

interface MomentSheetsOptions {
  /**
   * Called when the user chooses to delete a moment. Must delete the moment, and may ask for
   * confirmation first. By default, deletes the moment without asking.
   */
  onDeleteMoment?: (moment: MomentItem) => void;
}

/**
 * Provides the comment field and the sheets that all screens with moments need. The screen must
 * render the returned element `sheets`. The returned functions open the sheets.
 */
export function useMomentActionSheets({
  onDeleteMoment = deleteMomentWithToast,
}: MomentSheetsOptions = {}) {
  const isFocused = useIsFocused();

  useEffect(() => {
    if (!isFocused) return undefined;
    return () => MODALS_CLOSED_ON_BLUR.forEach((id) => sharedModals.dismiss(id));
  }, [isFocused]);

  return {
    // Covered screens stay mounted. They must not render the sheets, because each open sheet would
    // then appear once for each screen.
    sheets: isFocused ? <MomentActionSheets onDeleteMoment={onDeleteMoment} /> : null,
    handleCommentPress,
    openCommentOptions,
    openMomentOptions,
    openVisibility: openVisibilitySheet,
  };
}
