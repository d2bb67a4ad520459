import { router } from 'expo-router';
import { openChat } from '@/roles';

/**
 * Returns to the previous screen, which is the chat. After the user has reloaded the page in a
 * browser, there is no previous screen, so this function opens the chat instead.
 */
export function returnToChat(contactId: string): void {
  if (router.canGoBack()) router.back();
  else void openChat(contactId, { replacesScreen: true });
}
