import type { RefObject } from 'react';
import type { View, ViewProps } from 'react-native';
import { useBrowserBackButton } from '../navigation/useBrowserBackButton';
import { useMoveToastsToTop } from '../toasts/useToastPosition';
import { useDismissOnEscapeOrBackButton } from './useDismissOnEscapeOrBackButton';
import { useFocusTrapInBrowsers } from './useFocusTrapInBrowsers';

interface SheetDialogOptions {
  label: string | undefined;
  isInModal: boolean;
  /** Called for Escape and the back button, which then have no other effect. */
  onRequestClose: () => void;
}

/**
 * Makes a sheet behave like a dialog, which keeps the keyboard focus and handles Escape and the back
 * button. Returns the sheet's props for screen readers.
 */
export function useSheetDialog(
  sheet: RefObject<View | null>,
  { label, isInModal, onRequestClose }: SheetDialogOptions,
): ViewProps {
  useDismissOnEscapeOrBackButton(sheet, onRequestClose);
  useBrowserBackButton(true, onRequestClose);
  useFocusTrapInBrowsers(sheet);
  // If the sheet is not in a modal, toasts would cover the sheet, so move them to the top of the
  // screen. In modals, toasts are always at the top.
  useMoveToastsToTop(!isInModal);
  const props: ViewProps = {
    accessibilityViewIsModal: true,
    onAccessibilityEscape: onRequestClose,
  };
  // The modal around the sheet is already a dialog with this label.
  if (isInModal) return props;
  return { ...props, role: 'dialog', 'aria-modal': true, 'aria-label': label };
}
