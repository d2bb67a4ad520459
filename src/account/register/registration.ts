import { atomStore, createAtomResetOnSignOut, createPersistedAtom } from '@/core/state';
import { markRegistrationFinished } from '../auth/unfinishedSignIn';

export const isRegisteringAtom = createPersistedAtom('is_registering', false);

/** The user's name from Apple. Prefills the first registration step. */
export const firstNameFromAppleAtom = createPersistedAtom('given_name', '');

/**
 * Whether a tester may go through the registration again, although the account is registered. Reset
 * when the app restarts.
 */
const canTesterRepeatRegistrationAtom = createAtomResetOnSignOut(false);
export const allowTestersToRepeatRegistration = (): void =>
  atomStore.set(canTesterRepeatRegistrationAtom, true);

export const canUserVisitRegistrationPages = (): boolean =>
  atomStore.get(isRegisteringAtom) || atomStore.get(canTesterRepeatRegistrationAtom);

export function beginRegistration(givenName = ''): void {
  atomStore.set(firstNameFromAppleAtom, givenName);
  atomStore.set(isRegisteringAtom, true);
}

/**
 * Ends the registration. Call this before opening the tabs, which redirect users who are still
 * registering.
 */
export function completeRegistration(): void {
  atomStore.set(isRegisteringAtom, false);
  markRegistrationFinished();
}
