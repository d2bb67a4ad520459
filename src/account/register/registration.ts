import { accountAtom, persistedAtom, store } from '@/core/state';
import { recordRegistrationEnd } from '../auth/unfinishedSignIn';

/** Whether a new user has not finished the registration yet. */
export const isRegisteringAtom = persistedAtom('is_registering', false);

/** The name from Apple, with which the first step fills its field. */
export const givenNameAtom = persistedAtom('given_name', '');

/**
 * Whether a registered user is looking at the steps again, which testers can do. Ends with a
 * restart.
 */
const isRevisitingAtom = accountAtom(false);
export const revisitRegistration = (): void => store.set(isRevisitingAtom, true);

/** Whether the user may open the registration steps. */
export const canOpenRegistration = (): boolean =>
  store.get(isRegisteringAtom) || store.get(isRevisitingAtom);

export function beginRegistration(givenName = ''): void {
  store.set(givenNameAtom, givenName);
  store.set(isRegisteringAtom, true);
}

/** Ends the registration. Must be called before the app navigates to the tabs. */
export function endRegistration(): void {
  store.set(isRegisteringAtom, false);
  recordRegistrationEnd();
}
