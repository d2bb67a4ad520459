import { router, type Href } from 'expo-router';

/** Shows a screen that has no way back to those before it. */
export function startOver(route: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(route);
}
