import { useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { atomStore, ModalIds, sharedModals, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentItem } from '@/model';
import { CommentInput } from '../card';
import { CommentOptionsModal } from './CommentOptionsModal';
import { changeMomentVisibility, deleteComment } from './momentActions';
import { MomentOptionsModal } from './MomentOptionsModal';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/** The text field for a comment, or for a reply to the comment `replyTo`. */
function CommentSheet() {
  const { visible, dismiss, props: { moment, replyTo } = {} } = useModal(ModalIds.momentsComment);
  if (!visible || !moment) return null;
  return (
    <CommentInput
      key={`${moment.id} ${replyTo}`}
      moment={moment}
      replyTo={replyTo}
      onClose={() => dismiss()}
    />
  );
}

/** The options of one of the user's own comments. */
function CommentOptionsSheet() {
  const { visible, dismiss, props: { moment, commentId } = {} } = useModal(ModalIds.commentOptions);
  return (
    <CommentOptionsModal
      show={visible}
      onClose={() => dismiss()}
      onDeleteComment={() => {
        if (moment && commentId) deleteComment(moment, commentId);
      }}
    />
  );
}

function MomentOptionsSheet({ onDeleteMoment }: MomentActionSheetsProps) {
  const { visible, dismiss, props: { moment } = {} } = useModal(ModalIds.momentOptions);
  return (
    <MomentOptionsModal
      show={visible}
      onClose={() => dismiss()}
      onDeleteMoment={() => {
        if (moment) onDeleteMoment(moment);
      }}
    />
  );
}

function VisibilitySheet() {
  const { visible, dismiss, props: { moment } = {} } = useModal(ModalIds.visibilityOptions);
  const close = () => {
    atomStore.set(tempSelectedFriendsAtom, []);
    dismiss();
  };
  return (
    <VisibilityOptionsModal
      show={visible}
      onClose={close}
      onConfirm={(visibility) => {
        const friends = atomStore.get(tempSelectedFriendsAtom);
        if (moment) changeMomentVisibility(moment, visibility, friends);
        close();
      }}
      currentVisibility={moment?.visibility ?? 'public'}
    />
  );
}

/**
 * The sheets that close when the user leaves the screen. Otherwise, they would also appear on the
 * next screen. The sheet for a post's visibility stays open, because the user returns to it from the
 * list of friends.
 */
const SHEETS_CLOSED_ON_BLUR = [
  ModalIds.momentsComment,
  ModalIds.momentOptions,
  ModalIds.commentOptions,
];

interface MomentActionSheetsProps {
  /** Called when the user chooses to delete a moment. Must delete it, or ask for confirmation. */
  onDeleteMoment: (moment: MomentItem) => void;
}

/**
 * The comment field and the sheets for moments (posts in the feed). The functions in
 * `openMomentSheets.ts` open them.
 */
export function MomentActionSheets({ onDeleteMoment }: MomentActionSheetsProps) {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!isFocused) return undefined;
    return () => SHEETS_CLOSED_ON_BLUR.forEach((id) => sharedModals.dismiss(id));
  }, [isFocused]);

  // All screens share the state of the sheets, and covered screens stay mounted. If they rendered
  // the sheets as well, each sheet would open once for each screen.
  if (!isFocused) return null;
  return (
    <>
      <CommentSheet />
      <CommentOptionsSheet />
      <MomentOptionsSheet onDeleteMoment={onDeleteMoment} />
      <VisibilitySheet />
    </>
  );
}
