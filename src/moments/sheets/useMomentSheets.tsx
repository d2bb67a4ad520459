import { useIsFocused } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { getUserId } from '@/core/profile';
import { ModalIds, store, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentComment, MomentItem, MomentVisibility } from '@/model';
import { CommentInput } from '../card';
import { changeVisibility, removeComment, removeMoment } from './changes';
import { CommentOptionsModal } from './CommentOptionsModal';
import { MomentOptionsModal } from './MomentOptionsModal';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/** What another screen that shows moments would open again, with its own way of deleting. */
const ENDING_WITH_FOCUS = [
  ModalIds.momentsComment,
  ModalIds.momentOptions,
  ModalIds.commentOptions,
];

/** The sheet that led here closes first, and would take the moment away. */
const SHEET_GONE_AFTER_MS = 10;

interface MomentSheetsInput {
  /** Without it the moment is deleted without a question. */
  onDeleteMoment?: (moment: MomentItem) => void;
}

/**
 * What all screens with moments have in common: the field for comments and the sheets, which the
 * host draws somewhere, and what opens them.
 */
export function useMomentSheets({ onDeleteMoment = removeMoment }: MomentSheetsInput = {}) {
  const { show, dismiss, isShowing, props } = useModal();
  const isFocused = useIsFocused();
  const { moment, replyTo, commentId } = props ?? {};

  useEffect(
    () => (isFocused ? () => ENDING_WITH_FOCUS.forEach((id) => dismiss(id)) : undefined),
    [isFocused, dismiss],
  );

  const closeVisibility = () => {
    store.set(tempSelectedFriendsAtom, []);
    dismiss(ModalIds.visibilityOptions);
  };
  /** Starts from the moment's own friends. Nothing leads here yet. */
  const openVisibility = (of: MomentItem) => {
    store.set(tempSelectedFriendsAtom, of.selectedFriends ?? []);
    setTimeout(() => show(ModalIds.visibilityOptions, { moment: of }), SHEET_GONE_AFTER_MS);
  };
  const confirmVisibility = (visibility: MomentVisibility) => {
    if (moment) changeVisibility(moment, visibility);
    closeVisibility();
  };

  // The same functions each time, or all cards would be drawn anew with each sheet.
  const openCommentOptions = useCallback(
    (of: MomentItem, comment: MomentComment) =>
      show(ModalIds.commentOptions, { moment: of, commentId: comment.id }),
    [show],
  );
  /** A press on the comment button or, with a comment, on that one. */
  const openComment = useCallback(
    (of: MomentItem, comment?: MomentComment) => {
      if (comment && comment.userId === getUserId()) openCommentOptions(of, comment);
      else show(ModalIds.momentsComment, { moment: of, replyTo: comment?.id });
    },
    [show, openCommentOptions],
  );
  const openMomentOptions = useCallback(
    (of: MomentItem) => show(ModalIds.momentOptions, { moment: of }),
    [show],
  );

  const sheets = isFocused ? (
    <>
      {moment && isShowing(ModalIds.momentsComment) ? (
        <CommentInput
          key={`${moment.id} ${replyTo}`}
          moment={moment}
          replyTo={replyTo}
          onComplete={() => dismiss(ModalIds.momentsComment)}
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
