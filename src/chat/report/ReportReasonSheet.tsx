import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { Selected, UnSelected } from '@/ui/icons';
import { BottomSheetWrapper, Button, ThemedText } from '@/ui/kit';

const REPORT_REASONS = {
  PORN: '色情低俗',
  POLITICAL: '政治敏感',
  ILLEGAL: '违法犯罪',
  DISCRIMINATION: '歧视或偏见',
  PRIVACY: '侵犯隐私',
  COPYRIGHT: '内容侵权',
};

export type ReportReasonId = keyof typeof REPORT_REASONS;

interface ReportReasonSheetProps {
  /** Disables the OK button, for example while the report is being sent. */
  isBusy?: boolean;
  /** Called with the selected reason when the user presses OK. Does not close the sheet. */
  onConfirm: (reason: ReportReasonId) => void;
  onClose: () => void;
}

/** Lets the user select the reason for a report. The sheet is open as long as it is mounted. */
export function ReportReasonSheet({ isBusy = false, onConfirm, onClose }: ReportReasonSheetProps) {
  const { t } = useTranslation();
  const [selectedReason, setSelectedReason] = useState<ReportReasonId>();

  return (
    <BottomSheetWrapper show title={t('举报理由')} onClose={onClose}>
      <View role="radiogroup" aria-label={t('举报理由')} className="w-full px-2">
        {(Object.keys(REPORT_REASONS) as ReportReasonId[]).map((reason, index) => {
          const isSelected = reason === selectedReason;
          const RadioIcon = isSelected ? Selected : UnSelected;
          return (
            <Pressable
              key={reason}
              accessibilityRole="radio"
              aria-checked={isSelected}
              className={cn(
                'min-h-[54px] flex-row items-center justify-between gap-3 py-2 focus-visible:-outline-offset-2',
                index > 0 && 'border-t border-text/10',
              )}
              onPress={() => setSelectedReason(reason)}
            >
              <ThemedText className="shrink">{t(REPORT_REASONS[reason])}</ThemedText>
              <RadioIcon width={22} height={22} />
            </Pressable>
          );
        })}
      </View>
      <View className="mt-5 w-full flex-row gap-3">
        <Button
          variant="cancel"
          text={t('取消')}
          className="flex-1 bg-cancel/20"
          onPress={onClose}
        />
        <Button
          variant="confirm"
          text={t('确定')}
          disabled={isBusy || !selectedReason}
          className="flex-1"
          onPress={() => {
            if (selectedReason) onConfirm(selectedReason);
          }}
        />
      </View>
    </BottomSheetWrapper>
  );
}
