import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { cn } from '@/core/app';
import { Button } from './Button';
import { GradientButton } from './GradientButton';
import { ModalCenter } from './ModalCenter';
import { ThemedActivityIndicator } from './shared/ThemedActivityIndicator';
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

const PILL = 'min-h-12 flex-1 px-3 py-3';
const LABEL = 'text-[16px] leading-6';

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
        <Button
          variant={onConfirm ? 'cancel' : 'confirm'}
          className={cn(PILL, onConfirm && 'bg-cancel/20')}
          textClassName={LABEL}
          text={cancelText ?? t(onConfirm ? '取消' : '好的')}
          disabled={isBusy}
          onPress={onClose}
        />
        {onConfirm ? (
          <GradientButton
            className={PILL}
            textClassName={LABEL}
            gradientColors={isDestructive ? ['#FF7878', '#FF7878'] : undefined}
            disabled={isBusy}
            slot={isBusy ? <ThemedActivityIndicator size="small" variant="muted" /> : null}
            text={confirmText ?? t('确定')}
            onPress={onConfirm}
          />
        ) : null}
      </View>
    </ModalCenter>
  );
}
