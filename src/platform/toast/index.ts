// Import only the part of the library that manages the toasts. The app renders them itself, and the
// main entry would add unused components and animation libraries to the first page.
import { toast } from '@backpackapp-io/react-native-toast/lib/commonjs/headless';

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

/**
 * Hides the toast with this id. Use this function instead of `toast.dismiss`, which can remove a
 * new toast with the same id if the old toast has already disappeared.
 */
export function hideToast(id: string): void {
  // Update the toast to be invisible. Unlike `toast.dismiss`, this does not schedule a removal,
  // which could affect a newer toast. The option `visible` works, although the types of the library
  // lack it.
  const options = { id, visible: false };
  toast('', options);
}

/**
 * Passes all toasts to their hosts again. The library does not report toasts that are added while a
 * host mounts, so each host calls this function after that.
 */
export function refreshToastHosts(): void {
  // No toast has the id "none", so this call removes nothing. But it makes the library pass all
  // toasts to the hosts again, including toasts that a new host has missed.
  toast.remove('none');
}
