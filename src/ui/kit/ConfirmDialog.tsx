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
  /** Stands above the title and may reach over the card's edge. */
  picture?: ReactNode;
  /** Without it there is one button only. */
  onConfirm?: () => void;
  confirmText?: string;
  cancelText?: string;
  isDestructive?: boolean;
  /** While what was confirmed runs. */
  isBusy?: boolean;
  onClose: () => void;
  children?: ReactNode;
}

/** What was confirmed goes on, so its dialog stays too. */
const stay = () => undefined;

/** A question in the middle of the screen. It stays until the caller clears `show`. */
export function ConfirmDialog({
  show,
  title,
  message,
  picture,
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
    <ModalCenter visible={show} aria-label={title} onClose={isBusy ? stay : onClose}>
      {picture}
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
