import { usePathname } from 'expo-router';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { useBlockedMessage } from '@/ai';
import { useBackgroundMessage } from '@/chat/background';
import { useOrderRecovery } from '@/gift-shop';

/**
 * Runs the services that only signed-in users need, such as the one that lets roles send messages
 * of their own accord.
 */
export function RoleServices() {
  // This hook re-renders the component when the path changes, which happens at each sign-in and
  // sign-out.
  usePathname();
  return hasCompletedSignIn() ? <SignedInServices /> : null;
}

function SignedInServices() {
  useBlockedMessage();
  useBackgroundMessage();
  useOrderRecovery();
  return null;
}
