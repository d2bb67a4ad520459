import { router } from 'expo-router';

/**
 * Goes back one screen. If the app was opened with a link to this screen, there is none, so this
 * opens the tabs.
 */
export function goBackOrToTabs(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
