import { useTranslation } from 'react-i18next';
import { DeleteActionSheet } from './DeleteActionSheet';

interface MomentOptionsModalProps {
  show: boolean;
  onClose: () => void;
  onDeleteMoment: () => void;
}

export function MomentOptionsModal({ show, onClose, onDeleteMoment }: MomentOptionsModalProps) {
  const { t } = useTranslation();
  return (
    <DeleteActionSheet
      show={show}
      onClose={onClose}
      text={t('删除动态')}
      onDelete={onDeleteMoment}
    />
  );
}
