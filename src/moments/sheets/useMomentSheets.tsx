import { useIsFocused } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { getUserId } from '@/core/profile';
import { ModalIds, store, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentComment, MomentItem, MomentVisibility } from '@/model';
import { CommentInput } from '../card';
import { changeVisibility, deleteComment, deleteMomentWithToast } from './momentActions';
import { CommentOptionsModal } from './CommentOptionsModal';
import { MomentOptionsModal } from './MomentOptionsModal';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/**
 * The modals that close when the screen loses the focus. All screens share the state of these
 * modals. If a modal stayed open, the next screen with moments would show it, too.
 */
const MODALS_CLOSED_ON_BLUR = [
  ModalIds.momentsComment,
  ModalIds.momentOptions,
  ModalIds.commentOptions,
];

/**
 * The delay before the next sheet opens. All sheets share one record of the current moment, which
 * the previous sheet clears when it closes. The next sheet must store its moment after that.
 */
const SHEET_CLOSE_DELAY_MS = 10;

interface MomentSheetsOptions {
  /**
   * Called when the user chooses to delete the moment. By default, deletes the moment without a
   * confirmation.
   */
  onDeleteMoment?: (moment: MomentItem) => void;
}

/**
 * Provides the comment field and the sheets that all screens with moments need. The screen must
 * render the returned element `sheets`. The other returned functions open the sheets.
 */
export function useMomentSheets({
  onDeleteMoment = deleteMomentWithToast,
}: MomentSheetsOptions = {}) {
  const { show, dismiss, isShowing, props } = useModal();
  const isFocused = useIsFocused();
  // Only one of these sheets is open at a time, so the props belong to that sheet. `replyTo` is
  // only for the comment field, and `commentId` only for the options of a comment.
  const { moment, replyTo, commentId } = props ?? {};

  useEffect(() => {
    if (!isFocused) return undefined;
    return () => MODALS_CLOSED_ON_BLUR.forEach((id) => dismiss(id));
  }, [isFocused, dismiss]);

  const closeVisibility = () => {
    store.set(tempSelectedFriendsAtom, []);
    dismiss(ModalIds.visibilityOptions);
  };
  /** No screen uses this function yet. */
  const openVisibility = (target: MomentItem) => {
    store.set(tempSelectedFriendsAtom, target.selectedFriends ?? []);
    setTimeout(() => show(ModalIds.visibilityOptions, { moment: target }), SHEET_CLOSE_DELAY_MS);
  };
  const confirmVisibility = (visibility: MomentVisibility) => {
    if (moment) changeVisibility(moment, visibility);
    closeVisibility();
  };

  // Memoize these functions. Otherwise all memoized cards would render again each time that a sheet
  // opens.
  const openCommentOptions = useCallback(
    (target: MomentItem, comment: MomentComment) =>
      show(ModalIds.commentOptions, { moment: target, commentId: comment.id }),
    [show],
  );
  /**
   * Opens the text field for a comment on the moment, or for a reply if the user has pressed a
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
      <VisibilityOptionsModal
        show={isShowing(ModalIds.visibilityOptions)}
        onClose={closeVisibility}
        onConfirm={confirmVisibility}
        currentVisibility={moment?.visibility ?? 'public'}
      />
    </>
  ) : null;

  return { sheets, openComment, openCommentOptions, openMomentOptions, openVisibility };
}
