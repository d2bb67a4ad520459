import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import type { AppleCredentials } from './authApi';
import { UserFacingError } from './failures';

interface AppleSignInResult {
  credentials: AppleCredentials;
  /**
   * A name to suggest during the registration: the first name if the user has shared it, or else the
   * nickname or the family name. Apple sends names only with the first sign-in of an account.
   */
  givenName?: string;
}

/** Opens Apple's dialog, in which the user signs in. */
async function requestAppleSignIn(): Promise<AppleSignInResult> {
  if (!isIos) throw new UserFacingError('Apple登入僅在iOS設備上可用');
  const apple = await import('expo-apple-authentication');
  const { FULL_NAME, EMAIL } = apple.AppleAuthenticationScope;
  const { authorizationCode, identityToken, user, fullName } = await apple.signInAsync({
    requestedScopes: [FULL_NAME, EMAIL],
  });
  if (!authorizationCode || !identityToken) throw new Error('Apple gave no credentials');
  return {
    credentials: { authorizationCode, identityToken, userIdentifier: user },
    givenName: fullName?.givenName || fullName?.nickname || fullName?.familyName || undefined,
  };
}

const isCancelledByUser = (error: unknown): boolean =>
  ['ERR_CANCELED', 'ERR_REQUEST_CANCELED'].includes(Object(error).code);

/** Sign in with Apple. Only available on iOS. */
export const appleService = {
  async isAvailable(): Promise<boolean> {
    if (isIos) return (await import('expo-apple-authentication')).isAvailableAsync();
    logger.log('[Apple] Apple Sign In 仅在iOS平台可用');
    return false;
  },

  /**
   * Signs in to Apple. If the user closes Apple's dialog, rejects with a `UserFacingError`: the
   * caller shows this error, to confirm that the sign-in was cancelled.
   */
  async login(): Promise<AppleSignInResult> {
    try {
      return await requestAppleSignIn();
    } catch (error) {
      if (isCancelledByUser(error)) throw new UserFacingError('用戶取消了登入');
      logger.error('[Apple] 登录错误:', error);
      throw error;
    }
  },
};
