import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { MODAL_TOAST } from '@/platform/toast';
import { Toaster } from './Toaster';
import { DIALOG_CARD, DIALOG_SPACE } from './overlay/dialogCard';
import { DimmedLayer } from './overlay/DimmedLayer';
import { OverlayModal } from './overlay/OverlayModal';

interface ModalCenterProps {
  visible: boolean;
  'aria-label'?: string;
  onClose: () => void;
  children?: ReactNode;
}

/** A card in the middle of the dimmed screen. A press beside it closes it. */
export const ModalCenter = ({
  visible,
  'aria-label': label,
  onClose,
  children,
}: ModalCenterProps) => (
  <OverlayModal visible={visible} aria-label={label} onRequestClose={onClose}>
    <DimmedLayer backdropClassName="bg-black/50" onPressBackdrop={onClose} className={DIALOG_SPACE}>
      <View className={cn(DIALOG_CARD, 'items-center bg-surface p-6')}>{children}</View>
    </DimmedLayer>
    <Toaster providerKey={MODAL_TOAST} />
  </OverlayModal>
);
