// Import only the part of the library that manages the toasts. The app renders them itself, and the
// main entry would add unused components and animation libraries to the first page.
export {
  resolveValue,
  toast,
  useToaster,
  type Toast,
  type ToastType,
} from '@backpackapp-io/react-native-toast/lib/commonjs/headless';

/**
 * The `providerKey` of toasts that must appear above an open modal. Each modal renders the toasts
 * with this key.
 */
export const MODAL_TOAST_PROVIDER_KEY = 'modal-toast';
