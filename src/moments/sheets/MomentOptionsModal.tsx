import { useTranslation } from 'react-i18next';
import { DeleteSheet } from './DeleteSheet';

interface MomentOptionsModalProps {
  show: boolean;
  onClose: () => void;
  onDeleteMoment: () => void;
}

export function MomentOptionsModal({ show, onClose, onDeleteMoment }: MomentOptionsModalProps) {
  const { t } = useTranslation();
  return (
    <DeleteSheet show={show} onClose={onClose} text={t('删除动态')} onDelete={onDeleteMoment} />
  );
}
