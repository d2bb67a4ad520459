import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { tellOnce } from '@/core/api';
import { toast } from '@/platform/toast';
import { BottomSheetWrapper, Button, ChoiceList, GradientButton } from '@/ui/kit';

const REASONS = {
  PORN: '色情低俗',
  POLITICAL: '政治敏感',
  ILLEGAL: '违法犯罪',
  DISCRIMINATION: '歧视或偏见',
  PRIVACY: '侵犯隐私',
  COPYRIGHT: '内容侵权',
};

export type ReportReason = keyof typeof REASONS;

interface ReportModalProps {
  visible: boolean;
  onClose: () => void;
  /** Sends the report. */
  onSuccess?: (reason: ReportReason) => unknown;
  /** What `onSuccess` opens says itself what becomes of the report. */
  isQuiet?: boolean;
}

/** Asks why something is reported. */
export const ReportModal = ({ visible, ...sheet }: ReportModalProps) =>
  // The choice ends with the sheet.
  visible ? <ReportSheet {...sheet} /> : null;

function ReportSheet({ onClose, onSuccess, isQuiet = false }: Omit<ReportModalProps, 'visible'>) {
  const { t } = useTranslation();
  const [reason, setReason] = useState<ReportReason>();

  const report = async () => {
    if (!reason) return;
    onClose();
    try {
      await onSuccess?.(reason);
      if (!isQuiet) toast.success(t('举报成功'));
    } catch (error) {
      tellOnce(error, t('举报失败'));
    }
  };

  return (
    <BottomSheetWrapper show title={t('举报理由')} onClose={onClose}>
      <ChoiceList
        label={t('举报理由')}
        choices={(Object.keys(REASONS) as ReportReason[]).map((value) => ({
          value,
          label: t(REASONS[value]),
        }))}
        value={reason}
        onChoose={setReason}
      />
      <View className="mt-4 w-full flex-row gap-3">
        <Button variant="cancel" text={t('取消')} className="flex-1" onPress={onClose} />
        <GradientButton
          text={t('确定')}
          disabled={!reason}
          className="flex-1"
          onPress={() => void report()}
        />
      </View>
    </BottomSheetWrapper>
  );
}
