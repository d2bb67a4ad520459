import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** Whether the app was started by this link. */
  isInitial: boolean;
}

/**
 * Returns the route for a link from another app. Ignores links during the sign-in, because leaving
 * the sign-in screen would clear its fields. A link that has started the app is never ignored:
 * signed-out users are redirected to the sign-in screen afterwards.
 */
export function getRouteForLink({ path, isInitial }: Link): string {
  const canOpen = isInitial || hasCompletedSignIn();
  return canOpen ? path : '';
}
