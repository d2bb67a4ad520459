import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { CommunityAiFeatureCosts } from './CommunityAiFeatureCosts';
import { CommunityAiUsageNotice } from './CommunityAiUsageNotice';
import { NoticeModal } from './NoticeModal';

interface CommunityAiUsageNoticeModalProps {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

/**
 * Explains the costs of AI before the user's first paid action. The details open inside the same
 * modal, because iPhones show only one modal at a time.
 */
export function CommunityAiUsageNoticeModal({
  visible,
  onClose,
  onConfirm,
}: CommunityAiUsageNoticeModalProps) {
  const { t } = useTranslation();
  const [isChecked, setIsChecked] = useState(false);
  const [showsDetails, setShowsDetails] = useState(false);
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    // Reset the modal when it opens, not when it closes, because its content is still visible while
    // it fades out.
    if (visible) {
      setIsChecked(false);
      setShowsDetails(false);
    }
  }

  const closeDetails = () => setShowsDetails(false);
  return (
    <NoticeModal
      visible={visible}
      aria-label={showsDetails ? t('AI 功能与消耗详情') : t('社群 AI 功能说明')}
      onClose={showsDetails ? closeDetails : onClose}
      className="w-4/5 max-w-[400px] px-4 py-5"
    >
      {showsDetails ? (
        <CommunityAiFeatureCosts onClose={closeDetails} />
      ) : (
        <CommunityAiUsageNotice
          isChecked={isChecked}
          onToggle={() => setIsChecked(!isChecked)}
          onShowDetails={() => setShowsDetails(true)}
          onClose={onClose}
          onConfirm={onConfirm}
        />
      )}
    </NoticeModal>
  );
}
