import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** Whether the app was started by this link. */
  isInitial: boolean;
}

/**
 * Returns the route for a link from another app. During the sign-in, ignores links, because leaving
 * the sign-in screen would clear its fields. A link that starts the app is never ignored: its route
 * redirects signed-out users to the sign-in.
 */
export function getRouteForLink({ path, isInitial }: Link): string {
  const canOpen = isInitial || hasCompletedSignIn();
  return canOpen ? path : '';
}
