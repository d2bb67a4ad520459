// The app draws its toasts itself, and the library's main entry would bring all that it animates
// its own with into the first page.
export {
  resolveValue,
  toast,
  useToaster,
  type Toast,
  type ToastType,
} from '@backpackapp-io/react-native-toast/lib/commonjs/headless';

/** Toasts raised while a modal is open name this host, which the modal mounts. */
export const MODAL_TOAST = 'modal-toast';
