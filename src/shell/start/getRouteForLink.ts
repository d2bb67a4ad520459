import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';

interface Link {
  path: string;
  /** Whether the link has started the app. */
  isInitial: boolean;
}

/**
 * Returns the route for a link from another app. Ignores links while the user signs in, because
 * leaving that screen would clear its fields. At the start of the app, the route itself redirects
 * to the sign-in.
 */
export function getRouteForLink({ path, isInitial }: Link): string {
  const canOpen = isInitial || hasCompletedSignIn();
  return canOpen ? path : '';
}
