import { AxiosError, type AxiosResponse } from 'axios';
import { toObjectOrEmpty } from '../app/json';
import {
  getCustomVersion,
  getEnv,
  getEnvironmentUrl,
  setCustomVersion,
  storeEnvironment,
} from './environment';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders, http } from './http';
import { isSignInPath } from './paths';
import {
  addSessionAndHeadersToRequest,
  throwIfSessionEnded,
} from './addSessionAndHeadersToRequest';
import { retryOrRejectRequest } from './retryOrRejectRequest';
import { refreshTokens } from './refreshTokens';
import { updateServerClockOffset } from './serverTime';
import { getToken } from './storedTokens';
import { readTokenPair, removeSessionAndDeviceId, storeSession, suspendSession } from './tokens';
import type { ApiEnvironment, ApiRequest, ApiRequestOptions } from './types';

/**
 * Matches the start of a web page or of truncated JSON. The HTTP client parses complete JSON, so a
 * response that is still a string and matches this is invalid.
 */
const HTML_OR_JSON_START_PATTERN = /^\s*[<{[]/;

/**
 * Rejects responses with invalid content, such as truncated JSON or the sign-in page of a public
 * Wi-Fi. Callers get a network error, as for a lost response, because in both cases the server may
 * or may not have carried out the request.
 */
function rejectInvalidResponse(response: AxiosResponse<unknown>): AxiosResponse {
  const { config, data } = response;
  const { needs } = config as ApiRequest;
  const isBroken = typeof data === 'string' && HTML_OR_JSON_START_PATTERN.test(data);
  const lacksNeededField = !!needs && !toObjectOrEmpty(data)[needs];
  if (isBroken || lacksNeededField) {
    throw new AxiosError('No valid response from the server', AxiosError.ERR_NETWORK, config);
  }
  return response;
}

/**
 * Stores the tokens from the headers of a sign-in response. If the request has the option
 * `onTokens`, the caller stores the tokens later, because the user may still cancel the sign-in.
 */
function storeSignInTokens({ config, headers }: AxiosResponse): void {
  if (!isSignInPath(config.url)) return;
  const tokens = readTokenPair(headers);
  if (!tokens) return;
  const store = () => storeSession({ ...tokens, signInDetailsJson: null });
  const { onTokens } = config as ApiRequest;
  if (onTokens) onTokens(store);
  else store();
}

function handleResponse(response: AxiosResponse): AxiosResponse {
  updateServerClockOffset(response);
  throwIfSessionEnded(response.config);
  storeSignInTokens(response);
  return response;
}

function addInterceptors(): void {
  http.interceptors.request.use(addSessionAndHeadersToRequest);
  // Do not merge these two steps: `retryOrRejectRequest` gets only errors from earlier steps, and it
  // must get the errors of `rejectInvalidResponse`.
  http.interceptors.response.use(rejectInvalidResponse);
  http.interceptors.response.use(handleResponse, retryOrRejectRequest);
}

addInterceptors();

async function getResponseBody<T>(request: Promise<AxiosResponse<T>>): Promise<T> {
  const response = await request;
  return response.data;
}

/** Functions that send a request to the backend and resolve to the body of the response. */
const requestFunctions = {
  get: <T = unknown>(path: string, query?: object, options?: ApiRequestOptions) =>
    getResponseBody(http.get<T>(path, { params: query, ...options })),
  post: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    getResponseBody(http.post<T>(path, body, options)),
  patch: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    getResponseBody(http.patch<T>(path, body, options)),
  put: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    getResponseBody(http.put<T>(path, body, options)),
  /** To send a body, pass it as `data` in the options. */
  delete: <T = unknown>(path: string, options?: ApiRequestOptions) =>
    getResponseBody(http.delete<T>(path, options)),
};

async function refreshTokensOrReject(): Promise<void> {
  await refreshTokens();
}

async function refreshTokensOrReturnNull(): Promise<{
  token: string | null;
  refreshToken?: string;
}> {
  try {
    const refreshToken = await refreshTokens();
    return { token: getToken(), refreshToken };
  } catch {
    return { token: null };
  }
}

/**
 * Removes the access token from all further requests, until the app stores tokens again. The stored
 * token does not change, and stays valid.
 */
function stopSendingAccessToken(): void {
  defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
}

function sendUserIdWithRequests(userId: string): void {
  defaultHeaders[USER_ID_HEADER] = userId;
}

function setBaseUrlUntilRestart(baseUrl: string): void {
  http.defaults.baseURL = baseUrl;
}

function storeEnvironmentAndUseItsServer(environment: ApiEnvironment): void {
  storeEnvironment(environment);
  setBaseUrlUntilRestart(getEnvironmentUrl());
}

/**
 * Sends requests to the backend. Also manages the session's tokens, and the environment (test, beta
 * or production) whose server receives the requests.
 */
export const apiClient = {
  ...requestFunctions,

  getToken,
  refresh: refreshTokensOrReject,
  updateToken: refreshTokensOrReturnNull,
  clearToken: removeSessionAndDeviceId,
  removeSessionAndKeepTokens: suspendSession,
  invalidToken: stopSendingAccessToken,
  updateUserId: sendUserIdWithRequests,

  getEnv,
  switchEnv: storeEnvironmentAndUseItsServer,
  getBaseUrl: (): string => http.defaults.baseURL ?? '',
  setEnv: setBaseUrlUntilRestart,
  getCustomVersion,
  setCustomVersion,
};
