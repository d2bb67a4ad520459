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
 * Hides the toast with this id if it is still visible. Use this instead of `toast.dismiss` if the
 * toast may have disappeared already. In that case, `toast.dismiss` would remove the next toast with
 * the same id after at most a second.
 */
export function hideToast(id: string): void {
  // Replace the toast with an invisible one. The library then replaces this one with the next toast
  // that has the same id. `visible` is missing in the library's types, but the library reads it.
  const options = { id, visible: false };
  toast('', options);
}
