import { resetAccountAtoms } from './accountState';
import { setBindCidReadyEmitted } from './contacts';

/** Forgets what belongs to the account that signs out; what belongs to the device stays. */
export function resetAll(): void {
  resetAccountAtoms();
  setBindCidReadyEmitted(false);
}
