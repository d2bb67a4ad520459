import { settings } from '@/platform/settings';

export const TOKEN_REFRESH_PATH = '/app_auth_tokens.refresh';

/**
 * Whether a request signs the user in. The response to such a request contains the tokens of a new
 * session.
 */
export const isSignInPath = (url = ''): boolean =>
  url.includes('loginOrSignup') || url.includes('loginAndAbortAccountCancellation');

export const isTokenRefreshPath = (url = ''): boolean => url.includes('app_auth_tokens');

/**
 * Whether a request uploads a file to the file storage. The file storage is a third-party server,
 * so such a request must not contain the user's access token.
 */
export const isStorageUploadUrl = (url?: string): boolean => url === settings.storageUploadUrl;
