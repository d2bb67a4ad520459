import { onlineManager } from '@tanstack/react-query';
import { AxiosError, type AxiosResponse } from 'axios';
import { isApiFailure, type ApiFailure } from './apiFailure';
import { API_HEADER_KEYS } from './headers';
import { http } from './http';
import { isSignInPath, isStorageUploadUrl, isTokenRefreshPath } from './paths';
import { throwIfSessionEnded } from './addSessionAndHeadersToRequest';
import { ensureNewTokens } from './ensureNewTokens';
import { showApiErrorAndGetErrorToThrow } from './rejection';
import { getToken } from './storedTokens';
import type { ApiRequest } from './types';

const RETRY_DELAYS_MS = [300, 1000];

/**
 * Gives timeouts on Android the same error code and message as on the other platforms. On Android,
 * React Native reports timeouts like other network errors, and only the private field `_response`
 * of the request contains the reason.
 */
function setErrorCodeOfTimeout(failure: ApiFailure): void {
  const { _response: reason } = Object(failure.request) as { _response?: unknown };
  if (failure.code !== AxiosError.ERR_NETWORK || reason !== 'timeout') return;
  failure.code = AxiosError.ECONNABORTED;
  failure.message = `timeout of ${failure.config?.timeout}ms exceeded`;
}

/**
 * Retries only idempotent requests, because the server may have carried out the request. Does not
 * retry after a timeout or while offline, so that the user sees the error immediately.
 */
function canRetry(failure: ApiFailure, request: ApiRequest): boolean {
  const isSafeToRepeat = request.method === 'get' || request.isRepeatable === true;
  const isConnectionLost = failure.code === AxiosError.ERR_NETWORK && !failure.response;
  const hasRetriesLeft = (request.retryCount ?? 0) < RETRY_DELAYS_MS.length;
  return isSafeToRepeat && isConnectionLost && hasRetriesLeft && onlineManager.isOnline();
}

const needsNewToken = (failure: ApiFailure, request: ApiRequest): boolean =>
  failure.response?.status === 401 &&
  !request.hasTriedTokenRefresh &&
  !isStorageUploadUrl(request.url) &&
  !isSignInPath(request.url) &&
  !isTokenRefreshPath(request.url);

async function retryAfterDelay(request: ApiRequest): Promise<AxiosResponse> {
  const retries = request.retryCount ?? 0;
  await new Promise((resolve) => setTimeout(resolve, RETRY_DELAYS_MS[retries]));
  request.retryCount = retries + 1;
  return http.request(request);
}

/**
 * Refreshes the tokens, and then sends the request again. If the refresh fails, shows no further
 * error, because the user has already seen a message or is being signed out.
 */
async function resendWithNewToken(request: ApiRequest): Promise<AxiosResponse> {
  request.hasTriedTokenRefresh = true;
  await ensureNewTokens();
  request.headers.set(API_HEADER_KEYS.ACCESS_TOKEN_KEY, getToken() ?? '');
  return http.request(request);
}

/**
 * If a retry fails, the HTTP client calls this function again. The request's fields `retryCount`
 * and `hasTriedTokenRefresh` prevent an endless loop.
 */
export async function retryOrRejectRequest(failure: unknown): Promise<AxiosResponse> {
  if (!isApiFailure(failure)) throw failure;
  setErrorCodeOfTimeout(failure);
  const request = failure.config as ApiRequest | undefined;
  if (request) throwIfSessionEnded(request);
  if (request && canRetry(failure, request)) return retryAfterDelay(request);
  if (request && needsNewToken(failure, request)) return resendWithNewToken(request);
  throw showApiErrorAndGetErrorToThrow(failure);
}
