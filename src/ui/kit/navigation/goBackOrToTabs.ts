import { router } from 'expo-router';

/** One step back. A page that was opened by its address has none, and leads to the tabs. */
export function goBackOrToTabs(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
