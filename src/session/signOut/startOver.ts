import { router, type Href } from 'expo-router';

/** Shows a screen and removes all screens before it, so that the user cannot go back. */
export function startOver(route: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(route);
}
