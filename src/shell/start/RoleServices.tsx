import { usePathname } from 'expo-router';
import { hasCompletedSignIn } from '@/account/auth/unfinishedSignIn';
import { useBlockedMessage } from '@/ai';
import { useBackgroundMessage } from '@/chat/background';
import { useOrderRecovery } from '@/gift-shop';

/** Runs the services of signed-in users that let roles write first. */
export function RoleServices() {
  // Re-renders after each sign-in and sign-out, because both open another page.
  usePathname();
  return hasCompletedSignIn() ? <SignedInServices /> : null;
}

function SignedInServices() {
  useBlockedMessage();
  useBackgroundMessage();
  useOrderRecovery();
  return null;
}
