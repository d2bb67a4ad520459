import { persistedAtom, store } from '@/core/state';
import { noteRegistered } from '../auth/unfinishedSignIn';

/** A new user has not done the last of the registration steps yet. */
export const isRegisteringAtom = persistedAtom('is_registering', false);

/** Called before the app opens to the new user. */
export function endRegistration(): void {
  store.set(isRegisteringAtom, false);
  noteRegistered();
}
