export { toast } from '@backpackapp-io/react-native-toast';

/** Toasts raised while a modal is open name this host, which the modal mounts. */
export const MODAL_TOAST = 'modal-toast';
