import { ModalIds, useModal } from '@/core/state';
import type { MomentItem } from '@/model';
import { CommentInput } from '../card';
import { CommentOptionsModal } from './CommentOptionsModal';
import { deleteComment } from './momentActions';
import { MomentOptionsModal } from './MomentOptionsModal';
import { VisibilitySheet } from './VisibilitySheet';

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

interface MomentActionSheetsProps {
  onDeleteMoment: (moment: MomentItem) => void;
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

/**
 * The comment field and the sheets for moments (posts in the feed). Render them only on the focused
 * screen. All screens share the state of the sheets, so otherwise the same sheet would open on
 * several screens.
 */
export const MomentActionSheets = ({ onDeleteMoment }: MomentActionSheetsProps) => (
  <>
    <CommentSheet />
    <CommentOptionsSheet />
    <MomentOptionsSheet onDeleteMoment={onDeleteMoment} />
    <VisibilitySheet />
  </>
);
