import { usePathname } from 'expo-router';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { useBlockedMessage } from '@/ai';
import { useBackgroundMessage } from '@/chat/background';
import { useNotedOrders } from '@/gift-shop';

/**
 * Lets roles write without being asked, whichever screen is open. A sign-in and a sign-out both
 * lead to another page.
 */
export function RoleServices() {
  usePathname();
  return hasCompletedSignIn() ? <WritingRoles /> : null;
}

function WritingRoles() {
  useBlockedMessage();
  useBackgroundMessage();
  useNotedOrders();
  return null;
}
