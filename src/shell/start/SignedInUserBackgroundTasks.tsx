import { usePathname } from 'expo-router';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { useBlockedMessage } from '@/ai';
import { useBackgroundMessage } from '@/chat/background';
import { useGiftOrderRecovery } from '@/gift-shop';

/**
 * Runs services that only signed-in users need. For example, one of them lets the roles send
 * messages of their own accord.
 */
export function SignedInUserBackgroundTasks() {
  // `hasCompletedSignIn` does not cause a re-render. Each sign-in and sign-out changes the path, so
  // re-render when the path changes.
  usePathname();
  return hasCompletedSignIn() ? <MessageAndGiftBackgroundTasks /> : null;
}

function MessageAndGiftBackgroundTasks() {
  useBlockedMessage();
  useBackgroundMessage();
  useGiftOrderRecovery();
  return null;
}
