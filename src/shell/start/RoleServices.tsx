import { usePathname } from 'expo-router';
import { useBlockedMessage } from '@/ai';
import { useBackgroundMessage } from '@/chat/background';
import { checkIsLoggedIn } from '@/core/attribution';

/**
 * Lets roles write without being asked, whichever screen is open. A sign-in and a sign-out both
 * lead to another page.
 */
export function RoleServices() {
  usePathname();
  return checkIsLoggedIn() ? <WritingRoles /> : null;
}

function WritingRoles() {
  useBlockedMessage();
  useBackgroundMessage();
  return null;
}
