import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { DialogButton } from './DialogButton';
import { ModalCenter } from './ModalCenter';
import { ThemedText } from './ThemedText';

interface ConfirmDialogProps {
  show: boolean;
  title: string;
  message?: string;
  /** Shown above the title. It may extend beyond the card. */
  image?: ReactNode;
  /**
   * Called by the confirm button. Without this callback, the dialog has only a button that closes
   * it.
   */
  onConfirm?: () => void;
  confirmText?: string;
  cancelText?: string;
  isDestructive?: boolean;
  /** Whether the confirmed action is running. */
  isBusy?: boolean;
  onClose: () => void;
  children?: ReactNode;
}

/**
 * While the confirmed action runs, it cannot be cancelled, so the back button must not close the
 * dialog.
 */
const ignoreCloseRequest = () => undefined;

/**
 * A dialog in the middle of the screen that asks the user a question. It stays open until the
 * caller sets `show` to false.
 */
export function ConfirmDialog({
  show,
  title,
  message,
  image,
  onConfirm,
  confirmText,
  cancelText,
  isDestructive = false,
  isBusy = false,
  onClose,
  children,
}: ConfirmDialogProps) {
  const { t } = useTranslation();
  return (
    <ModalCenter visible={show} aria-label={title} onClose={isBusy ? ignoreCloseRequest : onClose}>
      {image}
      <ThemedText type="subtitle" role="heading" className="text-center">
        {title}
      </ThemedText>
      {message || children ? (
        <ScrollView className="mt-2 w-full grow-0" contentContainerClassName="items-center">
          {message ? (
            <ThemedText type="moment" className="text-center text-text/70">
              {message}
            </ThemedText>
          ) : null}
          {children}
        </ScrollView>
      ) : null}
      <View className="mt-6 w-full flex-row gap-3">
        <DialogButton
          kind={onConfirm ? 'quiet' : 'main'}
          text={cancelText ?? t(onConfirm ? '取消' : '好的')}
          isBusy={isBusy}
          onPress={onClose}
        />
        {onConfirm ? (
          <DialogButton
            kind={isDestructive ? 'danger' : 'main'}
            text={confirmText ?? t('确定')}
            isBusy={isBusy}
            onPress={onConfirm}
          />
        ) : null}
      </View>
    </ModalCenter>
  );
}
