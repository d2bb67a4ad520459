import { useState, type ReactNode } from 'react';
import { useBrowserBackButton } from '../navigation/useBrowserBackButton';
import { PlatformModal } from './PlatformModal';
import type { PlatformModalProps } from './platformModalProps';
import { useRestoreFocusOnCloseInBrowsers } from './useRestoreFocusOnCloseInBrowsers';

interface OverlayModalProps extends Omit<PlatformModalProps, 'onRequestClose'> {
  /**
   * Called for Android's back button, the browser's back button and Escape. If it is missing, these
   * buttons do nothing.
   */
  onRequestClose?: () => void;
  children?: ReactNode;
}

/** The modal to use for all dialogs and menus. */
export function OverlayModal({
  visible = true,
  onRequestClose,
  children,
  ...modal
}: OverlayModalProps) {
  const [hasOpened, setHasOpened] = useState(visible);
  if (visible && !hasOpened) setHasOpened(true);
  useBrowserBackButton(visible, () => onRequestClose?.());
  // Render nothing until the modal opens for the first time. Most modals never open, but would
  // re-render with every change of their screen.
  if (!hasOpened) return null;
  return (
    <PlatformModal
      transparent
      statusBarTranslucent
      animationType="fade"
      visible={visible}
      onRequestClose={onRequestClose}
      {...modal}
    >
      {children}
      {/* This must be the last child, so that it mounts after fields with `autoFocus`. */}
      <RestoreFocusOnModalClose />
    </PlatformModal>
  );
}

/**
 * Returns the focus to the control that opened the modal. This is a separate component, because the
 * hook must run only while the modal is open. In browsers, closed modals unmount their children.
 */
function RestoreFocusOnModalClose() {
  useRestoreFocusOnCloseInBrowsers();
  return null;
}
