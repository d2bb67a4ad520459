import { useIsFocused } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { getUserId } from '@/core/profile';
import { ModalIds, store, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentComment, MomentItem, MomentVisibility } from '@/model';
import { CommentInput } from '../card';
import { changeVisibility, removeComment, removeMoment } from './momentActions';
import { CommentOptionsModal } from './CommentOptionsModal';
import { MomentOptionsModal } from './MomentOptionsModal';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/**
 * The modals that close when the screen loses the focus. All screens share the state of these
 * modals, so the next screen with moments would otherwise show them, too.
 */
const CLOSED_ON_BLUR = [ModalIds.momentsComment, ModalIds.momentOptions, ModalIds.commentOptions];

/**
 * The delay before the next sheet opens. When the previous sheet closes, it clears the moment that
 * all sheets share, so the next one must not have opened yet.
 */
const SHEET_CLOSE_DELAY_MS = 10;

interface MomentSheetsInput {
  /** By default, the moment is deleted without a confirmation. */
  onDeleteMoment?: (moment: MomentItem) => void;
}

/**
 * The comment field and the sheets that all screens with moments have in common. Returns them as
 * the element `sheets`, which the screen must render, with the functions that open them.
 */
export function useMomentSheets({ onDeleteMoment = removeMoment }: MomentSheetsInput = {}) {
  const { show, dismiss, isShowing, props } = useModal();
  const isFocused = useIsFocused();
  const { moment, replyTo, commentId } = props ?? {};

  useEffect(() => {
    if (!isFocused) return undefined;
    return () => CLOSED_ON_BLUR.forEach((id) => dismiss(id));
  }, [isFocused, dismiss]);

  const closeVisibility = () => {
    store.set(tempSelectedFriendsAtom, []);
    dismiss(ModalIds.visibilityOptions);
  };
  /** Not used by any screen yet. */
  const openVisibility = (target: MomentItem) => {
    store.set(tempSelectedFriendsAtom, target.selectedFriends ?? []);
    setTimeout(() => show(ModalIds.visibilityOptions, { moment: target }), SHEET_CLOSE_DELAY_MS);
  };
  const confirmVisibility = (visibility: MomentVisibility) => {
    if (moment) changeVisibility(moment, visibility);
    closeVisibility();
  };

  // Memoize these functions, or each sheet that opens would render all memoized cards again.
  const openCommentOptions = useCallback(
    (target: MomentItem, comment: MomentComment) =>
      show(ModalIds.commentOptions, { moment: target, commentId: comment.id }),
    [show],
  );
  /**
   * Opens the field for a new comment. If a comment was pressed, opens the field for a reply to it,
   * or its options if the comment is the user's own.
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
          if (moment && commentId) removeComment(moment, commentId);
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
