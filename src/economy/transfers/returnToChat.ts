import { router } from 'expo-router';
import { openChat } from '@/roles';

/**
 * Returns to the chat. After a browser has reloaded the page, there is no previous screen, so opens
 * the chat instead.
 */
export function returnToChat(contactId: string): void {
  if (router.canGoBack()) router.back();
  else void openChat(contactId, { replacesScreen: true });
}
