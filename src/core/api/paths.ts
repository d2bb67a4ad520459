import { settings } from '@/platform/settings';

export const REFRESH_PATH = '/app_auth_tokens.refresh';

/** Replies to these carry the tokens of a new session. */
export const isSignInPath = (url = ''): boolean =>
  url.includes('loginOrSignup') || url.includes('loginAndAbortAccountCancellation');

export const isTokenPath = (url = ''): boolean => url.includes('app_auth_tokens');

/** The one request that leaves for somebody else's server. */
export const isStorageUpload = (url?: string): boolean => url === settings.storageUploadUrl;
