import { openURL } from 'expo-linking';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { Button } from '@/ui/kit';
import { ACCOUNT_TOAST_OPTIONS } from '../auth/failures';

/** The URL scheme that opens Tascal, the sibling app. */
const SIBLING_APP_URL_SCHEME = process.env.EXPO_PUBLIC_TASCAL_SCHEME ?? '';

/**
 * Opens the backup screen of the sibling app. If that is not possible, for example in browsers,
 * asks the user to open the sibling app.
 */
async function openSiblingAppBackupScreen(): Promise<void> {
  const showHint = () =>
    toast.error('請在裝有tascal的手機上打開tascal進行備份', ACCOUNT_TOAST_OPTIONS);
  if (isWeb || !SIBLING_APP_URL_SCHEME) {
    showHint();
    return;
  }
  try {
    await openURL(`${SIBLING_APP_URL_SCHEME}://more/syncData`);
  } catch {
    showHint();
  }
}

export const BackUpSiblingAppDataButton = () => (
  <Button variant="linear" text="點擊前往備份" onPress={openSiblingAppBackupScreen} />
);
