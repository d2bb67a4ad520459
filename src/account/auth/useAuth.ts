import { useProfile } from '@/core/profile';
import { logoutSession } from '@/session';
import { deactivateAccount } from './accountDeletion';
import { checkAuth } from './checkAuth';
import { sendEmailCode, sendSmsCode } from './sendCode';
import { useSignIn } from './useSignIn';

export function useAuth() {
  const { getLoginTypeFromSeverProfile } = useProfile();
  const signIn = useSignIn();

  const logout = () => logoutSession({ loginType: getLoginTypeFromSeverProfile() });
  return { ...signIn, checkAuth, sendSmsCode, sendEmailCode, logout, deactivateAccount };
}
