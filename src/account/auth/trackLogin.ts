import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, isSignupAtom, loginTypeAtom } from '@/core/state';
import { LoginType } from '@/model';
import { signUpAttribution } from '../afterSignIn/signUpAttribution';
import type { SignInMethod } from './authApi';

const LOGIN_TYPE_BY_SIGN_IN_METHOD: Record<SignInMethod, LoginType> = {
  email: LoginType.EMAIL,
  mobile_phone_number: LoginType.PHONE,
  google: LoginType.GOOGLE,
  apple: LoginType.APPLE,
};

/** Stores how the user has signed in, and reports the sign-in to analytics. */
export function trackLoginSucceeded(method: SignInMethod, isSignUp: boolean): void {
  atomStore.set(loginTypeAtom, LOGIN_TYPE_BY_SIGN_IN_METHOD[method]);
  atomStore.set(isSignupAtom, isSignUp);
  if (isSignUp) signUpAttribution.signUp();
  const event = isSignUp ? 'account_register' : 'account_login';
  sensorTrack.track(event, { content_info: { source: method } });
}

export function trackLoginFailed(method: SignInMethod, error: unknown): void {
  const content =
    error instanceof Error ? error.message : i18n.t('{{source}}登录失败', { source: method });
  sensorTrack.track('account_login_failed', { content_info: { content, source: method } });
}
