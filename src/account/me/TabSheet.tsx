import { Modal } from 'react-native';
import { MODAL_TOAST } from '@/platform/toast';
import { BottomSheetWrapper, Toaster, type BottomSheetWrapperProps } from '@/ui/kit';

/** A sheet that stands above the tab bar too. */
export const TabSheet = (props: BottomSheetWrapperProps) => (
  <Modal transparent animationType="fade" visible={props.show} onRequestClose={props.onClose}>
    <BottomSheetWrapper {...props} />
    <Toaster providerKey={MODAL_TOAST} />
  </Modal>
);
