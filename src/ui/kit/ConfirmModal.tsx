import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text } from 'react-native';
import { cn } from '@/core/app';
import { BottomSheetWrapper } from './BottomSheetWrapper';
import { Button } from './Button';
import { useScrollPropsIfContentOverflows } from './overlay/useScrollPropsIfContentOverflows';

interface ConfirmModalProps {
  /** Identifies the question that the sheet asks. The sheet is open while this string is set. */
  modalType?: string | null;
  onClose: () => void;
  title?: string;
  message?: string;
  messageClassname?: string;
  confirmText?: string;
  /** Called when the user confirms. The sheet stays open until the caller clears `modalType`. */
  onConfirm?: () => void;
  children?: ReactNode;
}

/**
 * A bottom sheet that asks for confirmation before an action that cannot be undone. Use
 * `ConfirmDialog` for other questions.
 */
export function ConfirmModal({
  modalType,
  onClose,
  title,
  message,
  messageClassname,
  confirmText,
  onConfirm,
  children,
}: ConfirmModalProps) {
  const { t } = useTranslation();
  const scrollProps = useScrollPropsIfContentOverflows();
  return (
    <BottomSheetWrapper show={Boolean(modalType)} onClose={onClose} aria-label={title}>
      <ScrollView
        {...scrollProps}
        className="w-full grow-0"
        contentContainerClassName="items-center"
      >
        {title ? (
          <Text
            role="heading"
            className="mb-4 text-center text-[24px] font-bold leading-8 text-text"
          >
            {title}
          </Text>
        ) : null}
        {message ? (
          <Text
            className={cn(
              'mb-8 text-center text-[18px] leading-[26px] text-text/90',
              messageClassname,
            )}
          >
            {message}
          </Text>
        ) : null}
        {children}
      </ScrollView>
      <Button variant="danger" text={confirmText} onPress={() => onConfirm?.()} />
      <Button variant="transparent" text={t('取消')} onPress={onClose} />
    </BottomSheetWrapper>
  );
}
