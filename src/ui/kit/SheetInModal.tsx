import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { BottomSheetWrapper, type BottomSheetWrapperProps } from './BottomSheetWrapper';
import { OverlayModal } from './overlay/OverlayModal';
import { Toaster } from './Toaster';

/**
 * A bottom sheet in a modal, so that it also covers the tab bar. The modal needs its own `Toaster`,
 * because it also covers the app's `Toaster`.
 */
export const SheetInModal = (props: BottomSheetWrapperProps) => (
  <OverlayModal
    animationType="none"
    aria-label={props['aria-label'] ?? props.title}
    visible={props.show}
    onRequestClose={props.onClose}
  >
    <BottomSheetWrapper {...props} isInModal />
    <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
  </OverlayModal>
);
