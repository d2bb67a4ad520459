import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/ui/kit';

interface CallDurationConfirmModalProps {
  visible: boolean;
  onClose: () => void;
  pirraPrice: number;
  minutes: number;
  onConfirm: () => void;
  isPurchasing: boolean;
}

export function CallDurationConfirmModal({
  visible,
  onClose,
  pirraPrice,
  minutes,
  onConfirm,
  isPurchasing,
}: CallDurationConfirmModalProps) {
  const { t } = useTranslation();
  return (
    <ConfirmDialog
      show={visible}
      title={t('确认购买')}
      message={t('{{pirra}}pirra购买{{count}}分钟通话时长', { pirra: pirraPrice, count: minutes })}
      cancelText={t('取消')}
      confirmText={t(isPurchasing ? '购买中...' : '购买')}
      isBusy={isPurchasing}
      onClose={onClose}
      onConfirm={onConfirm}
    />
  );
}
