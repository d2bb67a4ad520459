import { useTranslation } from 'react-i18next';
import { CommunityAiFeatureCosts } from './CommunityAiFeatureCosts';
import { NoticeModal } from './NoticeModal';

interface CommunityAiInfoModalProps {
  visible: boolean;
  onClose: () => void;
}

export function CommunityAiInfoModal({ visible, onClose }: CommunityAiInfoModalProps) {
  const { t } = useTranslation();
  return (
    <NoticeModal
      visible={visible}
      aria-label={t('AI 功能与消耗详情')}
      onClose={onClose}
      className="w-4/5 max-w-[400px] px-4 py-5"
    >
      <CommunityAiFeatureCosts onClose={onClose} />
    </NoticeModal>
  );
}
