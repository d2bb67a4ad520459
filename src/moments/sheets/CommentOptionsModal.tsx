import { useTranslation } from 'react-i18next';
import { DeleteActionSheet } from './DeleteActionSheet';

interface CommentOptionsModalProps {
  show: boolean;
  onClose: () => void;
  onDeleteComment: () => void;
}

export function CommentOptionsModal({ show, onClose, onDeleteComment }: CommentOptionsModalProps) {
  const { t } = useTranslation();
  return (
    <DeleteActionSheet
      show={show}
      onClose={onClose}
      text={t('删除评论')}
      onDelete={onDeleteComment}
    />
  );
}
