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
import {
  clearToken,
  getToken,
  readTokenPair,
  removeTokensTemporarily,
  storeSession,
} from './tokens';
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
  const store = () => storeSession({ ...tokens, origin: null });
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

http.interceptors.request.use(addSessionAndHeadersToRequest);
// Do not merge these two steps: `retryOrRejectRequest` gets only errors from earlier steps, and it must
// get the errors of `rejectInvalidResponse`.
http.interceptors.response.use(rejectInvalidResponse);
http.interceptors.response.use(handleResponse, retryOrRejectRequest);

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

/** Functions that manage the tokens and the user's id, which are sent with all requests. */
const session = {
  /** Gets new tokens for all further requests. Rejects if that fails. */
  async refresh(): Promise<void> {
    await refreshTokens();
  },
  /** Gets new tokens and returns them. If that fails, `token` is null. */
  async updateToken(): Promise<{ token: string | null; refreshToken?: string }> {
    try {
      const newRefreshToken = await refreshTokens();
      return { token: getToken(), refreshToken: newRefreshToken };
    } catch {
      return { token: null };
    }
  },
  getToken,
  clearToken,
  removeTokensTemporarily,
  /**
   * Stops sending the access token with requests. Despite the method's name, the stored token stays
   * valid.
   */
  invalidToken(): void {
    defaultHeaders[API_HEADER_KEYS.ACCESS_TOKEN_KEY] = '';
  },
  /** Adds the user's id to all further requests. */
  updateUserId(userId: string): void {
    defaultHeaders[USER_ID_HEADER] = userId;
  },
};

/** Functions that read or change which server receives the requests. */
const functionsForSwitchingServer = {
  getEnv,
  /** Switches to the server of another environment, and stores this choice. */
  switchEnv(environment: ApiEnvironment): void {
    storeEnvironment(environment);
    http.defaults.baseURL = getEnvironmentUrl();
  },
  getBaseUrl: (): string => http.defaults.baseURL ?? '',
  /**
   * Sends all requests to this URL until the app restarts. Unlike `switchEnv`, does not store the
   * choice.
   */
  setEnv(baseUrl: string): void {
    http.defaults.baseURL = baseUrl;
  },
  getCustomVersion,
  setCustomVersion,
};

/**
 * Sends requests to the backend, and manages the session and the server that they use. Some methods
 * have similar names:
 *
 * - `refresh` and `updateToken` both fetch new tokens. If that fails, only `refresh` rejects.
 * - `switchEnv` and `setEnv` both change the server. Only `switchEnv` stores the choice.
 * - `clearToken` deletes the stored tokens. `invalidToken` only stops sending the access token.
 */
export const apiClient = { ...requestFunctions, ...session, ...functionsForSwitchingServer };
