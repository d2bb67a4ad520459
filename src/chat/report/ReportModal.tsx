import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { toast } from '@/platform/toast';
import { Selected, UnSelected } from '@/ui/icons';
import { BottomSheetWrapper, Button, ThemedText } from '@/ui/kit';

const REASONS = {
  PORN: '色情低俗',
  POLITICAL: '政治敏感',
  ILLEGAL: '违法犯罪',
  DISCRIMINATION: '歧视或偏见',
  PRIVACY: '侵犯隐私',
  COPYRIGHT: '内容侵权',
};

export type ReportReasonId = keyof typeof REASONS;

interface ReportModalProps {
  visible: boolean;
  onClose: () => void;
  /** Is given the reason. When it throws, the sheet stays; what it starts is not waited for. */
  onSuccess?: (reason: ReportReasonId) => void;
  /** What `onSuccess` opens says itself what becomes of the report. */
  isQuiet?: boolean;
}

/** Asks why something is reported. */
export const ReportModal = ({ visible, ...sheet }: ReportModalProps) =>
  // The choice ends with the sheet.
  visible ? <ReportSheet {...sheet} /> : null;

function ReportSheet({ onClose, onSuccess, isQuiet = false }: Omit<ReportModalProps, 'visible'>) {
  const { t } = useTranslation();
  const [chosen, choose] = useState<ReportReasonId>();

  const report = () => {
    if (!chosen) return;
    try {
      onSuccess?.(chosen);
    } catch {
      toast.error(t('举报失败'));
      return;
    }
    if (!isQuiet) toast.success(t('举报成功'));
    onClose();
  };

  return (
    <BottomSheetWrapper show title={t('举报理由')} onClose={onClose}>
      <View role="radiogroup" aria-label={t('举报理由')} className="w-full px-2">
        {(Object.keys(REASONS) as ReportReasonId[]).map((reason, index) => {
          const Mark = reason === chosen ? Selected : UnSelected;
          return (
            <Pressable
              key={reason}
              accessibilityRole="radio"
              aria-checked={reason === chosen}
              className={cn(
                'min-h-[54px] flex-row items-center justify-between gap-3 py-2 focus-visible:-outline-offset-2',
                index > 0 && 'border-t border-text/10',
              )}
              onPress={() => choose(reason)}
            >
              <ThemedText className="shrink">{t(REASONS[reason])}</ThemedText>
              <Mark width={22} height={22} />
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
          disabled={!chosen}
          className="flex-1"
          onPress={report}
        />
      </View>
    </BottomSheetWrapper>
  );
}
