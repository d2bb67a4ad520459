import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import type { AppleCredentials } from './authApi';
import { ReadableError } from './failures';

interface AppleAnswer {
  credentials: AppleCredentials;
  /** Apple tells it only once, to an account's first sign-in. */
  givenName?: string;
}

async function askSystem(): Promise<AppleAnswer> {
  if (!isIos) throw new ReadableError('Apple登入僅在iOS設備上可用');
  const apple = await import('expo-apple-authentication');
  const { authorizationCode, identityToken, user, fullName } = await apple.signInAsync({
    requestedScopes: [
      apple.AppleAuthenticationScope.FULL_NAME,
      apple.AppleAuthenticationScope.EMAIL,
    ],
  });
  if (!authorizationCode || !identityToken) throw new Error('Apple gave no credentials');
  return {
    credentials: { authorizationCode, identityToken, userIdentifier: user },
    givenName: fullName?.givenName || fullName?.nickname || fullName?.familyName || undefined,
  };
}

const isCancel = (error: unknown): boolean =>
  ['ERR_CANCELED', 'ERR_REQUEST_CANCELED'].includes(Object(error).code);

/** Sign in with Apple, which only Apple's own phones have. */
export const appleService = {
  async isAvailable(): Promise<boolean> {
    if (isIos) return (await import('expo-apple-authentication')).isAvailableAsync();
    logger.log('[Apple] Apple Sign In 仅在iOS平台可用');
    return false;
  },

  async login(): Promise<AppleAnswer> {
    try {
      return await askSystem();
    } catch (error) {
      logger.error('[Apple] 登录错误:', error);
      throw isCancel(error) ? new ReadableError('用戶取消了登入') : error;
    }
  },
};
