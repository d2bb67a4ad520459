import { persistedAtom, store } from '@/core/state';

/** A new user has not done the last of the registration steps yet. */
export const isRegisteringAtom = persistedAtom('is_registering', false);

/** Called before the app opens to the new user. */
export const endRegistration = (): void => store.set(isRegisteringAtom, false);
