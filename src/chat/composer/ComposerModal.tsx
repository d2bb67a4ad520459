import type { ReactNode } from 'react';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { OverlayModal, Toaster } from '@/ui/kit';

interface ComposerModalProps {
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
}

/**
 * Shows a modal of the composer over the whole screen. Inside the composer, the modal would be
 * limited to the composer's size.
 */
export const ComposerModal = ({ isOpen, onClose, children }: ComposerModalProps) => (
  <OverlayModal animationType="none" visible={isOpen} onRequestClose={onClose}>
    {children}
    <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
  </OverlayModal>
);
