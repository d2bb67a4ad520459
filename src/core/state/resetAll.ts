import { resetAccountAtoms } from './accountState';
import { setBindCidReadyEmitted } from './contacts';

/** Resets the state of the account when the user signs out. The state of the device stays. */
export function resetAll(): void {
  resetAccountAtoms();
  setBindCidReadyEmitted(false);
}
