import { router, type Href } from 'expo-router';

export function openScreenAndCloseOthers(route: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(route);
}
