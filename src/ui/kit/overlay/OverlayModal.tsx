import { useState, type ReactNode } from 'react';
import type { ModalProps } from 'react-native';
import { useBrowserBack } from '../navigation/useBrowserBack';
import { TurnModal } from './TurnModal';
import { useKeptOpener } from './useKeptOpener';

/** What all dialogs and menus stand in: over everything else, closed by any way back. */
export function OverlayModal({
  visible = true,
  onRequestClose,
  children,
  ...modal
}: ModalProps & { children?: ReactNode }) {
  const [hasOpened, setHasOpened] = useState(visible);
  if (visible && !hasOpened) setHasOpened(true);
  // The browser's button brings no event of its own.
  useBrowserBack(visible, () => onRequestClose?.({} as never));
  // Most are never opened, but drawn again with every change around them.
  if (!hasOpened) return null;
  return (
    <TurnModal
      transparent
      statusBarTranslucent
      animationType="fade"
      visible={visible}
      onRequestClose={onRequestClose}
      {...modal}
    >
      {children}
      {/* Comes after what may take the focus. */}
      <Opening />
    </TurnModal>
  );
}

/** Stands in the modal for as long as that is drawn. */
function Opening() {
  useKeptOpener();
  return null;
}
