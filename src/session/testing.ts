import { AxiosError, AxiosHeaders, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import { http } from '@/core/api/http';
import { SyncStorage } from '@/core/state';

interface MockServerResponse {
  /** The HTTP status. 0 simulates a missing network. */
  status?: number;
  body?: unknown;
  headers?: Record<string, string>;
}

type RequestHandler = (
  body: unknown,
  request: InternalAxiosRequestConfig,
) => MockServerResponse | Promise<MockServerResponse>;

const getPath = ({ url = '' }: InternalAxiosRequestConfig): string =>
  url.replace(/^https?:\/\/[^/]+/, '');

/** Rejects when the app cancels the request, as a real request does. */
const rejectWhenCancelled = ({ signal }: InternalAxiosRequestConfig): Promise<never> =>
  new Promise((_, reject) => {
    signal?.addEventListener?.('abort', () => reject(new CanceledError()));
  });

/**
 * Replaces the backend in tests. The keys of `responses` are requests, such as "GET
 * /v1/user/profile". All other requests receive an empty successful response. Returns the list of
 * requests, to which each new request is added.
 */
export function mockApi(
  responses: Record<string, MockServerResponse | RequestHandler> = {},
): string[] {
  const calls: string[] = [];
  http.defaults.adapter = async (request) => {
    const call = `${request.method?.toUpperCase()} ${getPath(request)}`;
    calls.push(call);
    let mock = responses[call] ?? {};
    if (typeof mock === 'function') {
      mock = await Promise.race([mock(request.data, request), rejectWhenCancelled(request)]);
    }
    const { status = 200, body = {}, headers = {} } = mock;
    if (status === 0) throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, request);
    const response = {
      status,
      data: body,
      statusText: '',
      headers: new AxiosHeaders(headers),
      config: request,
    };
    if (status < 300) return response;
    throw new AxiosError(`status code ${status}`, undefined, request, {}, response);
  };
  return calls;
}

/**
 * Returns tokens as the server sends them: in the headers after a sign-in, and in the body after a
 * token refresh.
 */
export const createTokenPair = (name: string) => ({
  'x-zarp-access-token': `access-${name}`,
  'x-zarp-refresh-token': `refresh-${name}`,
});

/**
 * Stores the tokens of a new session, but does not change the stored user id (`user_id`). On its
 * own, this simulates a sign-in that has just begun in another tab.
 */
export function storeTokensOfNewSession(userId: string): void {
  SyncStorage.setItem('sign_in_id', `sign-in-${userId}`);
  SyncStorage.setItem('refreshToken', `refresh-${userId}`);
  SyncStorage.setItem('accessToken', `access-${userId}`);
}

/** Stores new tokens of the current session, as another tab does when it refreshes them. */
export function refreshTokensInOtherTab(): void {
  SyncStorage.setItem('refreshToken', 'refresh-other-tab');
  SyncStorage.setItem('accessToken', 'access-other-tab');
}

export function storeSession(userId: string): void {
  storeTokensOfNewSession(userId);
  SyncStorage.setItem('user_id', userId);
}
