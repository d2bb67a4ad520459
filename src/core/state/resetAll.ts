import { clearStateOfSignedOutUser } from './accountState';
import { setFirstCidFetchEnded } from './contacts';

/**
 * Resets the state that belongs to the account when the user signs out. Keeps the state that
 * belongs to the device.
 */
export function resetAll(): void {
  clearStateOfSignedOutUser();
  setFirstCidFetchEnded(false);
}
