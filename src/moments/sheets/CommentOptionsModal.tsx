import { useTranslation } from 'react-i18next';
import { DeleteSheet } from './DeleteSheet';

interface CommentOptionsModalProps {
  show: boolean;
  onClose: () => void;
  onDeleteComment: () => void;
}

export function CommentOptionsModal({ show, onClose, onDeleteComment }: CommentOptionsModalProps) {
  const { t } = useTranslation();
  return (
    <DeleteSheet show={show} onClose={onClose} text={t('删除评论')} onDelete={onDeleteComment} />
  );
}
