import { atom } from 'jotai';

/**
 * The current step of a sign-out, or null if no sign-out is running. During a sign-out, the app
 * covers the screen, so that the user cannot change data that is about to be deleted.
 */
export const signOutStepAtom = atom<'leaving' | 'backingUp' | null>(null);
