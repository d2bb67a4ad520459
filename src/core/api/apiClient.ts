import type { AxiosResponse } from 'axios';
import { addInterceptors } from './addInterceptors';
import {
  getCustomVersion,
  getEnv,
  getEnvironmentUrl,
  setCustomVersion,
  storeEnvironment,
} from './environment';
import { API_HEADER_KEYS, USER_ID_HEADER } from './headers';
import { defaultHeaders, http } from './http';
import { ensureNewTokens } from './ensureNewTokens';
import { getToken } from './storedTokens';
import { removeSessionAndDeviceId } from './tokens';
import type { ApiEnvironment, ApiRequestOptions } from './types';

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

/** Functions for the tokens and ids that identify the user to the backend. */
const sessionFunctions = {
  getToken,

  async refresh(): Promise<void> {
    await ensureNewTokens();
  },

  /** Fetches, stores and returns new tokens. If that fails, resolves to `{ token: null }`. */
  async updateToken(): Promise<{ token: string | null; refreshToken?: string }> {
    try {
      const refreshToken = await ensureNewTokens();
      return { token: getToken(), refreshToken };
    } catch {
      return { token: null };
    }
  },

  /** Signs the user out on this device. Later requests are sent with a new device id. */
  clearToken: removeSessionAndDeviceId,

  /**
   * Stops sending the current access token with requests. Does not change the stored token, because
   * it may belong to a newer session.
   */
  invalidToken(): void {
    defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  },

  /** Sends this user id with all further requests. */
  updateUserId(userId: string): void {
    defaultHeaders[USER_ID_HEADER] = userId;
  },
};

/** Functions that read or change which server and backend version the app uses. */
const serverFunctions = {
  getEnv,

  switchEnv(environment: ApiEnvironment): void {
    storeEnvironment(environment);
    http.defaults.baseURL = getEnvironmentUrl();
  },

  getBaseUrl: (): string => http.defaults.baseURL ?? '',

  /**
   * Changes only the URL of the server, and only until the app restarts. To change the environment,
   * use `switchEnv`.
   */
  setEnv(baseUrl: string): void {
    http.defaults.baseURL = baseUrl;
  },

  getCustomVersion,
  setCustomVersion,
};

/** Sends requests to the backend, as the signed-in user. */
export const apiClient = { ...requestFunctions, ...sessionFunctions, ...serverFunctions };
