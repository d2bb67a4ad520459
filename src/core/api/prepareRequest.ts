import { getSessionSignal, throwIfAborted } from '../events/signals';
import { i18n, toBackendLanguageTag } from '../i18n';
import { getCustomVersion, getEnv } from './environment';
import { API_HEADER_KEYS, CUSTOM_VERSION_HEADER, USER_ID_HEADER } from './headers';
import { isSignInPath, isStorageUpload } from './paths';
import type { ApiRequest } from './types';

/** The gift service has a version of its own outside production. */
function customVersionFor(url = ''): string {
  if (!url.startsWith('/v1/gift')) return getCustomVersion();
  return getEnv() === 'prod' ? '' : 'gift';
}

/**
 * Rejects when the session that sent the request has ended: neither the request nor its answer may
 * reach the next user. Requests of the sign-in belong to no session.
 */
export function assertWanted({ session }: ApiRequest): void {
  if (session) throwIfAborted(session);
}

/** Runs before every request, also before one that is sent again. */
export function prepareRequest<T extends ApiRequest>(request: T): T {
  const { headers, url } = request;
  if (!isSignInPath(url)) request.session ??= getSessionSignal();
  assertWanted(request);
  request.sentAt = Date.now();

  headers.set(API_HEADER_KEYS.LOCALE_KEY, toBackendLanguageTag(i18n.language));
  const customVersion = customVersionFor(url);
  if (customVersion) headers.set(CUSTOM_VERSION_HEADER, customVersion);
  else headers.delete(CUSTOM_VERSION_HEADER);

  if (isStorageUpload(url)) headers.delete([API_HEADER_KEYS.ACCESS_TOKEN_KEY, USER_ID_HEADER]);
  // The platform names the type itself, with the boundary between the parts.
  if (request.data instanceof FormData) headers.delete('Content-Type');
  return request;
}
