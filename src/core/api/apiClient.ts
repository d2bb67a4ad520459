import type { AxiosResponse } from 'axios';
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
import { assertWanted, prepareRequest } from './prepareRequest';
import { recover } from './recover';
import { refreshToken } from './refreshToken';
import { refuseBrokenAnswer } from './refuseBrokenAnswer';
import { learnServerTime } from './serverTime';
import { clearToken, getToken, readTokenPair, setTokensAside, storeTokens } from './tokens';
import type { ApiEnvironment, ApiRequest, ApiRequestOptions } from './types';

/** A sign-in gives its tokens as headers of the reply. */
function takeSignInTokens({ config, headers }: AxiosResponse): void {
  const tokens = isSignInPath(config.url) && readTokenPair(headers);
  if (!tokens) return;
  const storeThem = () => storeTokens(tokens);
  const { onTokens } = config as ApiRequest;
  if (onTokens) onTokens(storeThem);
  else storeThem();
}

function learnFrom(response: AxiosResponse): AxiosResponse {
  learnServerTime(response);
  assertWanted(response.config);
  takeSignInTokens(response);
  return response;
}

http.interceptors.request.use(prepareRequest);
http.interceptors.response.use(refuseBrokenAnswer);
http.interceptors.response.use(learnFrom, recover);

const bodyOf = async <T>(reply: Promise<AxiosResponse<T>>): Promise<T> => (await reply).data;

/** The way to the backend. Every call resolves to the reply's body. */
export const apiClient = {
  get: <T = unknown>(path: string, query?: object, options?: ApiRequestOptions) =>
    bodyOf(http.get<T>(path, { params: query, ...options })),
  post: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    bodyOf(http.post<T>(path, body, options)),
  patch: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    bodyOf(http.patch<T>(path, body, options)),
  put: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    bodyOf(http.put<T>(path, body, options)),
  /** A body goes into the options as `data`. */
  delete: <T = unknown>(path: string, options?: ApiRequestOptions) =>
    bodyOf(http.delete<T>(path, options)),

  async refresh(): Promise<void> {
    await refreshToken();
  },
  /** Fresh tokens for somebody else's use, or none; it never rejects. */
  async updateToken(): Promise<{ token: string | null; refreshToken?: string }> {
    try {
      const freshToken = await refreshToken();
      return { token: getToken(), refreshToken: freshToken };
    } catch {
      return { token: null };
    }
  },
  getToken,
  clearToken,
  setTokensAside,
  /** Stops sending the access token, which stays stored. */
  invalidToken(): void {
    defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  },
  updateUserId(userId: string): void {
    defaultHeaders[USER_ID_HEADER] = userId;
  },

  getEnv,
  switchEnv(environment: ApiEnvironment): void {
    storeEnvironment(environment);
    http.defaults.baseURL = getEnvironmentUrl();
  },
  getBaseUrl: (): string => http.defaults.baseURL ?? '',
  /** Another address for this run only. */
  setEnv(baseUrl: string): void {
    http.defaults.baseURL = baseUrl;
  },
  getCustomVersion,
  setCustomVersion,
};
