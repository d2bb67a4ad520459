import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** Whether the app was started by this link. */
  isInitial: boolean;
}

/**
 * Returns the route for a link from another app, or "" to ignore the link. Until the sign-in is
 * complete, only the link that starts the app counts: later links would clear the fields of the
 * sign-in screen.
 */
export function getRouteForLink({ path, isInitial }: Link): string {
  const canOpen = isInitial || hasCompletedSignIn();
  return canOpen ? path : '';
}
