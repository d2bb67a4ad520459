import { openURL } from 'expo-linking';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { API_TOAST } from '../auth/failures';

/** Under which the sibling app can be opened. */
const SCHEME = process.env.EXPO_PUBLIC_TASCAL_SCHEME ?? '';

/** Shows where the sibling app backs its chats up. A browser cannot open it. */
export async function openTascalBackup(): Promise<void> {
  try {
    if (isWeb || !SCHEME) throw new Error('The sibling app cannot be opened from here');
    await openURL(`${SCHEME}://more/syncData`);
  } catch {
    toast.error('請在裝有tascal的手機上打開tascal進行備份', API_TOAST);
  }
}
