import { AxiosError, AxiosHeaders, CanceledError, type InternalAxiosRequestConfig } from 'axios';
import { http } from '@/core/api/http';
import { SyncStorage } from '@/core/state';

interface Answer {
  status?: number;
  body?: unknown;
  headers?: Record<string, string>;
}
type Answers = Record<
  string,
  Answer | ((body: unknown, request: InternalAxiosRequestConfig) => Answer | Promise<Answer>)
>;

const pathOf = ({ url = '' }: InternalAxiosRequestConfig) => url.replace(/^https?:\/\/[^/]+/, '');

const calledOff = ({ signal }: InternalAxiosRequestConfig): Promise<never> =>
  new Promise((_, reject) => {
    signal?.addEventListener?.('abort', () => reject(new CanceledError()));
  });

/**
 * Answers the app's requests by method and path, in place of the backend; what is not named gets
 * an empty success. The result lists the calls that were made.
 */
export function serveApi(answers: Answers = {}): string[] {
  const calls: string[] = [];
  http.defaults.adapter = async (config) => {
    const call = `${config.method?.toUpperCase()} ${pathOf(config)}`;
    calls.push(call);
    const known = answers[call] ?? {};
    const {
      status = 200,
      body = {},
      headers = {},
    } = typeof known === 'function'
      ? await Promise.race([known(config.data, config), calledOff(config)])
      : known;
    if (status === 0) throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
    const response = {
      status,
      data: body,
      statusText: '',
      headers: new AxiosHeaders(headers),
      config,
    };
    if (status < 300) return response;
    throw new AxiosError(`status code ${status}`, undefined, config, {}, response);
  };
  return calls;
}

export const tokensOf = (name: string) => ({
  'x-zarp-access-token': `access-${name}`,
  'x-zarp-refresh-token': `refresh-${name}`,
});

/** Leaves the device as it is after that user has signed in. */
export function storeSession(userId: string): void {
  SyncStorage.setItem('accessToken', `access-${userId}`);
  SyncStorage.setItem('refreshToken', `refresh-${userId}`);
  SyncStorage.setItem('user_id', userId);
}
