import { onlineManager } from '@tanstack/react-query';
import { AxiosError, type AxiosResponse } from 'axios';
import { isApiFailure, type ApiFailure } from './apiFailure';
import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { isSignInPath, isStorageUpload, isTokenPath } from './paths';
import { assertWanted } from './prepareRequest';
import { refreshToken } from './refreshToken';
import { toRejection } from './rejection';
import { getToken } from './tokens';
import type { ApiRequest } from './types';

/** Milliseconds before each further try. */
const RETRY_DELAYS = [300, 1000];

/**
 * Android tells of a request whose time is up as of any broken line, and says so only in words, which
 * React Native keeps to itself.
 */
function nameTimeout(failure: ApiFailure): void {
  const { _response: words } = Object(failure.request) as { _response?: unknown };
  if (failure.code !== AxiosError.ERR_NETWORK || words !== 'timeout') return;
  failure.code = AxiosError.ECONNABORTED;
  failure.message = `timeout of ${failure.config?.timeout}ms exceeded`;
}

/**
 * Only what does no harm twice is tried again: an order that got no reply may still have been
 * carried out. And without a network, the user should know at once.
 */
const isWorthRetrying = (failure: ApiFailure, request: ApiRequest): boolean =>
  (request.method === 'get' || request.isRepeatable === true) &&
  failure.code === AxiosError.ERR_NETWORK &&
  !failure.response &&
  (request.retries ?? 0) < RETRY_DELAYS.length &&
  onlineManager.isOnline();

const needsFreshToken = (failure: ApiFailure, request: ApiRequest): boolean =>
  failure.response?.status === 401 &&
  !request.isResent &&
  !isStorageUpload(request.url) &&
  !isSignInPath(request.url) &&
  !isTokenPath(request.url);

async function retry(request: ApiRequest): Promise<AxiosResponse> {
  const retries = request.retries ?? 0;
  await new Promise((resolve) => setTimeout(resolve, RETRY_DELAYS[retries]));
  request.retries = retries + 1;
  return http.request(request);
}

/** Sends a failed request again where that can help, and rejects otherwise. */
export async function recover(failure: unknown): Promise<AxiosResponse> {
  if (!isApiFailure(failure)) throw failure;
  const request = failure.config as ApiRequest | undefined;
  if (request) assertWanted(request);
  nameTimeout(failure);
  if (request && isWorthRetrying(failure, request)) return retry(request);
  if (!request || !needsFreshToken(failure, request)) throw toRejection(failure);

  request.isResent = true;
  await refreshToken();
  request.headers.set(API_HEADER_KEYS.ACCESS_TOKEN_KEY, getToken() ?? '');
  return http.request(request);
}
