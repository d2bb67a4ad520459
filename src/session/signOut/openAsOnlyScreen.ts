import { router, type Href } from 'expo-router';

/** Opens a screen and closes all others, so that the user cannot go back to them. */
export function openAsOnlyScreen(route: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(route);
}
