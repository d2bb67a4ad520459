import { accountAtom, persistedAtom, store } from '@/core/state';
import { markRegistrationFinished } from '../auth/unfinishedSignIn';

/** Whether a new user has not finished the registration yet. */
export const isRegisteringAtom = persistedAtom('is_registering', false);

/** The user's name from Apple. Prefills the first registration step. */
export const givenNameAtom = persistedAtom('given_name', '');

/**
 * Whether a registered user has opened the registration steps again, which only testers can do.
 * Reset when the app restarts.
 */
const isRevisitingRegistrationAtom = accountAtom(false);
export const allowRevisitingRegistration = (): void =>
  store.set(isRevisitingRegistrationAtom, true);

/** Whether the user may open the registration steps. */
export const canOpenRegistrationSteps = (): boolean =>
  store.get(isRegisteringAtom) || store.get(isRevisitingRegistrationAtom);

export function beginRegistration(givenName = ''): void {
  store.set(givenNameAtom, givenName);
  store.set(isRegisteringAtom, true);
}

/** Ends the registration. Call this before the app opens the tabs. */
export function endRegistration(): void {
  store.set(isRegisteringAtom, false);
  markRegistrationFinished();
}
