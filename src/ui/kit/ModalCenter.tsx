import type { ReactNode } from 'react';
import { View } from 'react-native';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { Toaster } from './Toaster';
import { DimmedLayer } from './overlay/DimmedLayer';
import { OverlayModal } from './overlay/OverlayModal';

interface ModalCenterProps {
  visible: boolean;
  'aria-label'?: string;
  onClose: () => void;
  children?: ReactNode;
}

/** A card in the middle of the dimmed screen. A press outside closes it. */
export const ModalCenter = ({
  visible,
  'aria-label': label,
  onClose,
  children,
}: ModalCenterProps) => (
  <OverlayModal visible={visible} aria-label={label} onRequestClose={onClose}>
    <DimmedLayer backdropClassName="bg-black/50" onPressBackdrop={onClose}>
      {/* In wide windows, the app is a column of 600 points. The card fills at most 80% of that column. */}
      <View className="my-4 w-4/5 max-w-[480px] shrink items-center rounded-3xl bg-surface p-6">
        {children}
      </View>
    </DimmedLayer>
    <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
  </OverlayModal>
);
