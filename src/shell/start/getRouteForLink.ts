import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** Whether the app was started by this link. */
  isInitial: boolean;
}

/**
 * Returns the route for a link from another app, or "" if the link must be ignored. While the user
 * is signing in, links are ignored, because leaving the sign-in screen would clear its fields. A
 * link that starts the app always counts, because the fields are still empty.
 */
export function getRouteForLink({ path, isInitial }: Link): string {
  const canOpen = isInitial || hasCompletedSignIn();
  return canOpen ? path : '';
}
