import { getSessionSignal, throwIfAborted } from '../events/signals';
import { i18n, toBackendLanguageTag } from '../i18n';
import { getCustomVersion, getEnv } from './environment';
import { API_HEADER_KEYS, REQUESTED_BACKEND_VERSION_HEADER, USER_ID_HEADER } from './headers';
import { isSignInPath, isStorageUploadUrl } from './paths';
import type { ApiRequest } from './types';

/**
 * Returns which version of the backend must handle the request, or '' for the default version.
 * Outside of production, only the version "gift" handles requests about gifts.
 */
function chooseBackendVersionForUrl(url = ''): string {
  if (!url.startsWith('/v1/gift')) return getCustomVersion();
  return getEnv() === 'prod' ? '' : 'gift';
}

/**
 * Throws if the session that sent the request has ended, so that the next user neither sends the
 * request nor gets its response. Sign-in requests belong to no session and always pass.
 */
export function throwIfSessionEnded({ session }: ApiRequest): void {
  if (session) throwIfAborted(session);
}

/**
 * Prepares a request: sets its headers, and the sign-in session that it belongs to. Called again
 * before each retry.
 */
export function addSessionAndHeadersToRequest<T extends ApiRequest>(request: T): T {
  const { headers, url } = request;
  // A retry keeps the session of the first attempt. If the user has signed out since, the retry
  // must fail. Otherwise, it could run in the session of the next user.
  if (!isSignInPath(url)) request.session ??= getSessionSignal();
  throwIfSessionEnded(request);
  request.sentAt = Date.now();

  headers.set(API_HEADER_KEYS.LOCALE_KEY, toBackendLanguageTag(i18n.language));
  const customVersion = chooseBackendVersionForUrl(url);
  if (customVersion) headers.set(REQUESTED_BACKEND_VERSION_HEADER, customVersion);
  else headers.delete(REQUESTED_BACKEND_VERSION_HEADER);

  if (isStorageUploadUrl(url)) headers.delete([API_HEADER_KEYS.ACCESS_TOKEN_KEY, USER_ID_HEADER]);
  // Let the platform set the content type of form data, because the type contains a generated
  // boundary.
  if (request.data instanceof FormData) headers.delete('Content-Type');
  return request;
}
