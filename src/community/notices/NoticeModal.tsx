import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import { cn } from '@/core/app';
import { OverlayModal } from '@/ui/kit';
import { useBackdropPress } from '@/ui/kit/overlay/useBackdropPress';

interface NoticeModalProps {
  visible: boolean;
  'aria-label': string;
  onClose: () => void;
  className?: string;
  children: ReactNode;
}

/** A card in front of a dark backdrop. Pressing the backdrop closes the card. */
export const NoticeModal = ({ visible, onClose, ...card }: NoticeModalProps) => (
  <OverlayModal visible={visible} aria-label={card['aria-label']} onRequestClose={onClose}>
    <NoticeBackdrop onClose={onClose} {...card} />
  </OverlayModal>
);

function NoticeBackdrop({ onClose, className, children }: Omit<NoticeModalProps, 'visible'>) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center">
      <View className={cn('max-h-[88%] rounded-[40px] bg-surface p-6', className)}>{children}</View>
      {/* Label the backdrop for screen readers, because some cards have no other close button. */}
      <Pressable
        role="button"
        accessibilityLabel={t('关闭')}
        className="absolute inset-0 -z-10 bg-black/60"
        onPress={useBackdropPress(onClose)}
      />
    </View>
  );
}
