import { accountAtom, persistedAtom, store } from '@/core/state';
import { noteRegistered } from '../auth/unfinishedSignIn';

/** A new user has not done the last of the registration steps yet. */
export const isRegisteringAtom = persistedAtom('is_registering', false);

/** What stands in the first field, until the user writes something else. */
export const givenNameAtom = persistedAtom('given_name', '');

/** Somebody who has done the steps looks at them once more, until the app starts anew. */
const isLookingAtom = accountAtom(false);
export const lookAtRegistration = (): void => store.set(isLookingAtom, true);

/** Whether the steps are there for the user. */
export const maySeeSteps = (): boolean => store.get(isRegisteringAtom) || store.get(isLookingAtom);

export function beginRegistration(givenName = ''): void {
  store.set(givenNameAtom, givenName);
  store.set(isRegisteringAtom, true);
}

/** Called before the app opens to the new user. */
export function endRegistration(): void {
  store.set(isRegisteringAtom, false);
  noteRegistered();
}
