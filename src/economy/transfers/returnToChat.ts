import { router } from 'expo-router';
import { openChat } from '@/roles';

/** Back to the chat, which waits for what was handed to it. After a reload it is not open yet. */
export function returnToChat(contactId: string): void {
  if (router.canGoBack()) router.back();
  else void openChat(contactId, { replaces: true });
}
