import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from '@/ui/kit/Button';
import { GradientButton } from '@/ui/kit/GradientButton';
import { DIALOG_CARD_CLASS, DIALOG_PADDING_CLASS } from '@/ui/kit/overlay/dialogCard';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { OverlayModal } from '@/ui/kit/overlay/OverlayModal';
import { ThemedText } from '@/ui/kit/ThemedText';

interface GroupConfirmModalProps {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
  /** Whether the confirmed action is in progress. The dialog stays open until it has ended. */
  isBusy?: boolean;
  title: string;
  message: string;
  confirmText?: string;
}

const BUTTON_CLASS = 'min-h-12 flex-1 px-3 py-3';
const BUTTON_TEXT_CLASS = 'text-[16px] font-bold leading-6';

/**
 * Asks for confirmation before a destructive action in a group. A press outside the dialog does not
 * close it, because the user may have missed a button.
 */
export function GroupActionConfirmModal({
  visible,
  onClose,
  onConfirm,
  isBusy = false,
  title,
  message,
  confirmText,
}: GroupConfirmModalProps) {
  const { t } = useTranslation();
  return (
    <OverlayModal
      visible={visible}
      aria-label={title}
      onRequestClose={() => {
        if (!isBusy) onClose();
      }}
    >
      <DimmedLayer backdropClassName="bg-black/50" className={DIALOG_PADDING_CLASS}>
        <View className={cn(DIALOG_CARD_CLASS, 'items-center bg-surface px-5 pb-5 pt-7')}>
          <ThemedText type="subtitle" role="heading" className="text-center">
            {title}
          </ThemedText>
          <ThemedText type="moment" className="mt-2 text-center text-text/70">
            {message}
          </ThemedText>
          <View className="mt-6 w-full flex-row gap-3">
            <Button
              variant="cancel"
              text={t('取消')}
              disabled={isBusy}
              className={`${BUTTON_CLASS} bg-cancel/20`}
              textClassName={BUTTON_TEXT_CLASS}
              onPress={onClose}
            />
            <GradientButton
              text={confirmText ?? t('确认')}
              isBusy={isBusy}
              className={BUTTON_CLASS}
              textClassName={BUTTON_TEXT_CLASS}
              onPress={onConfirm}
            />
          </View>
        </View>
      </DimmedLayer>
    </OverlayModal>
  );
}

type DismissGroupConfirmModalProps = Omit<GroupConfirmModalProps, 'title' | 'message'> &
  Partial<Pick<GroupConfirmModalProps, 'title' | 'message'>>;

export function DismissGroupConfirmModal({
  title,
  message,
  ...modalProps
}: DismissGroupConfirmModalProps) {
  const { t } = useTranslation();
  return (
    <GroupActionConfirmModal
      title={title ?? t('确定要解散该群聊？')}
      message={message ?? t('所有群成员将退出此群，\n群内聊天记录消失。')}
      {...modalProps}
    />
  );
}
