import { MODAL_TOAST } from '@/platform/toast';
import { BottomSheetWrapper, type BottomSheetWrapperProps } from './BottomSheetWrapper';
import { OverlayModal } from './overlay/OverlayModal';
import { Toaster } from './Toaster';

/** A sheet that stands above the tab bar too, with a host of its own for toasts. */
export const TabSheet = (props: BottomSheetWrapperProps) => (
  <OverlayModal
    animationType="none"
    aria-label={props['aria-label'] ?? props.title}
    visible={props.show}
    onRequestClose={props.onClose}
  >
    <BottomSheetWrapper {...props} isInModal />
    <Toaster providerKey={MODAL_TOAST} />
  </OverlayModal>
);
