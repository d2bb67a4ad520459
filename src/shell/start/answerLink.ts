import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** It has started the app, which leads to the sign-in by itself where that is needed. */
  initial: boolean;
}

/**
 * Where a link in another app leads to. Whoever is not signed in sees the way in already, and would
 * lose there what was typed.
 */
export const answerLink = ({ path, initial }: Link): string =>
  initial || hasCompletedSignIn() ? path : '';
