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
  // Re-render after each sign-in and sign-out: both change the path.
  usePathname();
  return hasCompletedSignIn() ? <SignedInServices /> : null;
}

function SignedInServices() {
  useBlockedMessage();
  useBackgroundMessage();
  useOrderRecovery();
  return null;
}
