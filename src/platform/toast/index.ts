// The app renders its toasts itself. The main entry of the library would add unused components and
// their animation libraries to the first page.
export {
  resolveValue,
  toast,
  useToaster,
  type Toast,
  type ToastType,
} from '@backpackapp-io/react-native-toast/lib/commonjs/headless';

/**
 * The `providerKey` of toasts that must appear above an open modal. Each modal renders the toasts with
 * this key.
 */
export const MODAL_TOAST_PROVIDER = 'modal-toast';
