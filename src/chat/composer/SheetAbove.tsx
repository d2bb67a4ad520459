import type { ReactNode } from 'react';
import { MODAL_TOAST } from '@/platform/toast';
import { OverlayModal, Toaster } from '@/ui/kit';

interface SheetAboveProps {
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** For a sheet of the composer. It fills what it stands in, and the composer is no screen. */
export const SheetAbove = ({ isOpen, onClose, children }: SheetAboveProps) => (
  <OverlayModal animationType="none" visible={isOpen} onRequestClose={onClose}>
    {children}
    <Toaster providerKey={MODAL_TOAST} />
  </OverlayModal>
);
