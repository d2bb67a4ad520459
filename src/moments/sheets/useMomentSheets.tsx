import { useIsFocused } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { getUserId } from '@/core/profile';
import { ModalIds, useModal } from '@/core/state';
import type { MomentComment, MomentItem } from '@/model';
import { CommentInput } from '../card';
import { deleteComment, deleteMomentWithToast } from './momentActions';
import { CommentOptionsModal } from './CommentOptionsModal';
import { MomentOptionsModal } from './MomentOptionsModal';
import { useVisibilitySheet } from './useVisibilitySheet';

/**
 * The modals that close when the screen loses the focus. All screens share the state of these
 * modals, so an open modal would also appear on the next screen with moments. The sheet to choose
 * who can see a post stays open, because the user returns to it from the list of friends.
 */
const MODALS_CLOSED_ON_BLUR = [
  ModalIds.momentsComment,
  ModalIds.momentOptions,
  ModalIds.commentOptions,
];

interface MomentSheetsOptions {
  /**
   * Called when the user chooses to delete the moment. By default, deletes the moment without a
   * confirmation.
   */
  onDeleteMoment?: (moment: MomentItem) => void;
}

/**
 * Provides the comment field and the sheets that all screens with moments need. The screen must
 * render the returned element `sheets`. The returned functions open the sheets.
 */
export function useMomentSheets({
  onDeleteMoment = deleteMomentWithToast,
}: MomentSheetsOptions = {}) {
  const { show, dismiss, isShowing, props } = useModal();
  const isFocused = useIsFocused();
  // The props of the open sheet. Only the comment field has `replyTo`, and only the sheet with a
  // comment's options has `commentId`.
  const { moment, replyTo, commentId } = props ?? {};
  const { visibilitySheet, openVisibility } = useVisibilitySheet();

  useEffect(() => {
    if (!isFocused) return undefined;
    return () => MODALS_CLOSED_ON_BLUR.forEach((id) => dismiss(id));
  }, [isFocused, dismiss]);

  // Memoize the functions that open sheets. Otherwise, all memoized cards would re-render each time
  // that a sheet opens.
  const openCommentOptions = useCallback(
    (target: MomentItem, comment: MomentComment) =>
      show(ModalIds.commentOptions, { moment: target, commentId: comment.id }),
    [show],
  );
  /**
   * Opens the text field for a comment on the post, or for a reply if the user has pressed a
   * comment. If the pressed comment is the user's own, opens its options instead.
   */
  const openComment = useCallback(
    (target: MomentItem, comment?: MomentComment) => {
      if (comment && comment.userId === getUserId()) openCommentOptions(target, comment);
      else show(ModalIds.momentsComment, { moment: target, replyTo: comment?.id });
    },
    [show, openCommentOptions],
  );
  const openMomentOptions = useCallback(
    (target: MomentItem) => show(ModalIds.momentOptions, { moment: target }),
    [show],
  );

  const sheets = isFocused ? (
    <>
      {moment && isShowing(ModalIds.momentsComment) ? (
        <CommentInput
          key={`${moment.id} ${replyTo}`}
          moment={moment}
          replyTo={replyTo}
          onClose={() => dismiss(ModalIds.momentsComment)}
        />
      ) : null}
      <CommentOptionsModal
        show={isShowing(ModalIds.commentOptions)}
        onClose={() => dismiss(ModalIds.commentOptions)}
        onDeleteComment={() => {
          if (moment && commentId) deleteComment(moment, commentId);
        }}
      />
      <MomentOptionsModal
        show={isShowing(ModalIds.momentOptions)}
        onClose={() => dismiss(ModalIds.momentOptions)}
        onDeleteMoment={() => {
          if (moment) onDeleteMoment(moment);
        }}
      />
      {visibilitySheet}
    </>
  ) : null;

  return { sheets, openComment, openCommentOptions, openMomentOptions, openVisibility };
}
