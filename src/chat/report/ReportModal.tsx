import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { toast } from '@/platform/toast';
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

interface ReportSheetProps {
  onClose: () => void;
  /**
   * Receives the reason when the user presses OK. If this function throws, the sheet shows an error
   * and stays open. The sheet does not wait for requests that the function sends, so the function
   * must handle their errors itself.
   */
  onSuccess?: (reason: ReportReasonId) => void;
  /** Set this if `onSuccess` shows its own confirmation, such as a feedback page. */
  hidesSuccessToast?: boolean;
}

/**
 * A modal in which the user selects the reason for a report. The modal itself sends nothing: it
 * passes the reason to `onSuccess`, thanks the user and closes.
 */
export const ReportModal = ({ visible, ...sheet }: ReportSheetProps & { visible: boolean }) =>
  // Unmount the sheet while it is closed, so that no reason is selected when it opens again.
  visible ? <ReportSheet {...sheet} /> : null;

function ReportSheet({ onClose, onSuccess, hidesSuccessToast = false }: ReportSheetProps) {
  const { t } = useTranslation();
  const [chosenReason, setChosenReason] = useState<ReportReasonId>();

  const confirm = () => {
    if (!chosenReason) return;
    try {
      onSuccess?.(chosenReason);
    } catch {
      toast.error(t('举报失败'));
      return;
    }
    if (!hidesSuccessToast) toast.success(t('举报成功'));
    onClose();
  };

  return (
    <BottomSheetWrapper show title={t('举报理由')} onClose={onClose}>
      <View role="radiogroup" aria-label={t('举报理由')} className="w-full px-2">
        {(Object.keys(REPORT_REASONS) as ReportReasonId[]).map((reason, index) => {
          const RadioIcon = reason === chosenReason ? Selected : UnSelected;
          return (
            <Pressable
              key={reason}
              accessibilityRole="radio"
              aria-checked={reason === chosenReason}
              className={cn(
                'min-h-[54px] flex-row items-center justify-between gap-3 py-2 focus-visible:-outline-offset-2',
                index > 0 && 'border-t border-text/10',
              )}
              onPress={() => setChosenReason(reason)}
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
          disabled={!chosenReason}
          className="flex-1"
          onPress={confirm}
        />
      </View>
    </BottomSheetWrapper>
  );
}
