import { router } from 'expo-router';

/**
 * Goes back one screen. If there is no previous screen, because a link has opened the app here,
 * opens the tabs.
 */
export function goBackOrToTabs(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
