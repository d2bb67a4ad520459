import { useProfile } from '@/core/profile';
import { logoutSession } from '@/session';
import { deactivateAccount } from './accountDeletion';
import { checkAuth } from './checkAuth';
import { sendEmailCode, sendSmsCode } from './sendCode';
import { useSignIn } from './useSignIn';

/** Returns all functions for signing in and out, and for deleting the account. */
export function useAuth() {
  const { getLoginTypeFromSeverProfile } = useProfile();
  const signIn = useSignIn();

  const logout = () => logoutSession({ loginType: getLoginTypeFromSeverProfile() });
  return { ...signIn, checkAuth, sendSmsCode, sendEmailCode, logout, deactivateAccount };
}
