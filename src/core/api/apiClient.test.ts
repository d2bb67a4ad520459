import { onlineManager } from '@tanstack/react-query';
import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { inspect } from 'node:util';
import { toast } from '@/platform/toast';
import { settings } from '@/platform/settings';
import { abortAllRunningTasksOfSession, AbortedError } from '../events';
import { i18n } from '../i18n';
import {
  apiClient,
  isNetworkError,
  isRefreshFailureHandled,
  onSessionExpired,
  SERVER_ERROR_TEXT,
  type ApiFailure,
} from '.';
import { http } from './http';

jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));
jest.mock('@/platform/settings', () => ({
  settings: { apiUrls: { test: '', beta: '', prod: '' }, storageUploadUrl: '' },
}));

interface Received {
  call: string;
  headers: IncomingHttpHeaders;
  body: string;
}
type Reply =
  { status?: number; headers?: Record<string, string>; body?: unknown; text?: string } | 'hang up';
/** The sign-in page that a public Wi-Fi network returns instead of the server's response. */
const WEB_PAGE: Reply = {
  headers: { 'Content-Type': 'text/html' },
  text: '\n<html>Welcome</html>',
};

const received: Received[] = [];
let reply: (request: Received) => Reply | Promise<Reply>;
let functionsForSwitchingServer: Server;
let address: string;

beforeAll(async () => {
  // Disable the client's timeouts. In the simulated browser, their timers continue after the
  // response, so the test would end much later.
  http.defaults.timeout = 0;
  functionsForSwitchingServer = createServer((request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Allow-Methods', '*');
    response.setHeader('Access-Control-Expose-Headers', Object.keys(tokenPair('')).join());
    const wanted = request.headers['access-control-request-headers'];
    response.setHeader('Access-Control-Allow-Headers', wanted ?? '*');
    if (request.method === 'OPTIONS') return response.end();
    let body = '';
    request.on('data', (chunk) => (body += chunk));
    request.on('end', async () => {
      const entry = { call: `${request.method} ${request.url}`, headers: request.headers, body };
      received.push(entry);
      const answer = await reply(entry);
      if (answer === 'hang up') return request.socket.destroy();
      response.writeHead(answer.status ?? 200, {
        'Content-Type': 'application/json',
        ...answer.headers,
      });
      response.end(answer.text ?? JSON.stringify(answer.body ?? {}));
    });
  });
  await new Promise<void>((listening) =>
    functionsForSwitchingServer.listen(0, '127.0.0.1', listening),
  );
  address = `http://127.0.0.1:${(functionsForSwitchingServer.address() as AddressInfo).port}`;
});
afterAll(() => {
  functionsForSwitchingServer.close();
  functionsForSwitchingServer.closeAllConnections();
});

beforeEach(() => {
  received.length = 0;
  jest.clearAllMocks();
  apiClient.setEnv(address);
  reply = () => ({});
});

const calls = () => received.map(({ call }) => call);
const getError = (call: Promise<unknown>): Promise<unknown> =>
  call.then(
    () => Promise.reject(new Error('The call succeeded')),
    (error: unknown) => error,
  );

const tokenPair = (name: string) => ({
  'x-zarp-access-token': `access-${name}`,
  'x-zarp-refresh-token': `refresh-${name}`,
});
const REFRESH = 'POST /app_auth_tokens.refresh';

async function signIn(name: string): Promise<void> {
  const answer = reply;
  reply = () => ({ headers: tokenPair(name) });
  await apiClient.post('/v1/user/loginOrSignup');
  reply = answer;
  received.length = 0;
}

/**
 * Simulates a server that rejects all access tokens except `access-NAME`, which the client gets by
 * a token refresh.
 */
const createTokenCheck =
  (name: string, refreshed: Reply = { body: tokenPair(name) }) =>
  ({ call, headers }: Received): Reply => {
    if (call === REFRESH) return refreshed;
    return headers['x-zarp-access-token'] === `access-${name}`
      ? { body: { ok: true } }
      : { status: 401, body: { message: 'expired' } };
  };

describe('tokens', () => {
  test('are refreshed once for all failed requests, which are then sent again', async () => {
    await signIn('old');
    reply = createTokenCheck('new');
    const answers = await Promise.all([
      apiClient.get('/v1/a'),
      apiClient.post('/v1/b', { text: 'hello' }),
    ]);

    expect(answers).toEqual([{ ok: true }, { ok: true }]);
    expect(calls().filter((call) => call === REFRESH)).toHaveLength(1);
    expect(received.find(({ call }) => call === REFRESH)?.headers).toMatchObject({
      'x-zarp-refresh-token': 'refresh-old',
    });
    expect(received.at(-1)?.headers['x-zarp-access-token']).toBe('access-new');
    expect(received.filter(({ call }) => call === 'POST /v1/b').map(({ body }) => body)).toEqual([
      '{"text":"hello"}',
      '{"text":"hello"}',
    ]);
    expect(localStorage.getItem('refreshToken')).toBe('refresh-new');
    expect(toast.error).not.toHaveBeenCalled();
  });

  test('are refreshed only once for a request that fails again', async () => {
    await signIn('old');
    reply = ({ call }) =>
      call === REFRESH ? { body: tokenPair('new') } : { status: 401, body: { message: 'no' } };
    const failure = (await getError(apiClient.get('/v1/a'))) as ApiFailure;
    expect(failure.response?.status).toBe(401);
    expect(calls()).toEqual(['GET /v1/a', REFRESH, 'GET /v1/a']);
    expect(toast.error).toHaveBeenCalledTimes(1);
  });

  test('are stored only if the response has both', async () => {
    await signIn('old');
    reply = () => ({ headers: { 'x-zarp-access-token': 'half' } });
    await apiClient.post('/v1/user/loginOrSignup');
    reply = () => ({ body: { 'x-zarp-access-token': 'half' } });
    expect(await apiClient.updateToken()).toEqual({ token: null });
    expect(apiClient.getToken()).toBe('access-old');
  });

  test('are not part of the errors that callers may log', async () => {
    await signIn('secret');
    reply = () => ({ status: 500, body: {} });
    const failures = await Promise.all([
      getError(apiClient.post('/v1/a', { text: 'private' })),
      getError(apiClient.refresh()),
    ]);
    const shown = inspect(failures, { depth: 9, showHidden: true }) + JSON.stringify(failures);
    expect(shown).toContain('/v1/a');
    expect(shown).not.toMatch(/(access|refresh)-secret|private/);
  });
});

describe('a session whose tokens cannot be refreshed', () => {
  const endSession = jest.fn<Promise<void>, []>();
  beforeEach(async () => {
    onSessionExpired(endSession);
    await signIn('old');
  });
  const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

  test('ends once, and the requests of the sign-out do not block it', async () => {
    reply = async (request) => {
      // Delay the response to the token refresh, so that both requests fail before it arrives.
      if (request.call === REFRESH) await new Promise((resolve) => setTimeout(resolve, 100));
      return createTokenCheck('new', { status: 403 })(request);
    };
    let duringSignOut: Promise<unknown> | undefined;
    endSession.mockImplementationOnce(async () => {
      duringSignOut = getError(apiClient.get('/v1/backup'));
      await duringSignOut;
    });
    const [first, second] = await Promise.all([
      getError(apiClient.get('/v1/a')),
      getError(apiClient.get('/v1/b')),
    ]);
    await settle();

    expect(second).toBe(first);
    expect(await duringSignOut).toBe(first);
    expect(isRefreshFailureHandled(first)).toBe(true);
    expect(endSession).toHaveBeenCalledTimes(1);
    expect(calls().filter((call) => call === REFRESH)).toHaveLength(1);

    reply = createTokenCheck('new');
    expect(await apiClient.get('/v1/a')).toEqual({ ok: true });
  });

  test('ends without a refresh token, if a user is signed in', async () => {
    localStorage.removeItem('refreshToken');
    expect(await getError(apiClient.refresh())).toEqual(new Error('No refresh token available'));
    await settle();
    expect(endSession).toHaveBeenCalledTimes(1);

    apiClient.clearToken();
    await getError(apiClient.refresh());
    await settle();
    expect(endSession).toHaveBeenCalledTimes(1);
  });

  test.each<[string, Reply]>([
    ['the server has an error', { status: 502 }],
    ['there is no response', 'hang up'],
    ['a web page replaces the response', WEB_PAGE],
  ])('continues if %s', async (_, answer) => {
    jest.spyOn(console, 'error').mockImplementation();
    reply = createTokenCheck('new', answer);
    const failure = await getError(apiClient.get('/v1/a'));
    await settle();
    expect(isRefreshFailureHandled(failure)).toBe(false);
    expect(endSession).not.toHaveBeenCalled();
    expect(apiClient.getToken()).toBe('access-old');
  });

  test('does not end a newer session', async () => {
    reply = async ({ call }) => {
      if (call !== REFRESH) return { status: 401 };
      abortAllRunningTasksOfSession();
      apiClient.clearToken();
      localStorage.setItem('accessToken', 'access-other');
      localStorage.setItem('refreshToken', 'refresh-other');
      return { body: tokenPair('old-again') };
    };
    await getError(apiClient.post('/v1/messages', {}));
    await settle();
    expect(apiClient.getToken()).toBe('access-other');
    expect(calls()).toEqual(['POST /v1/messages', REFRESH]);
    expect(endSession).not.toHaveBeenCalled();
  });

  test.each([200, 401, 500])(
    'cancels its pending requests, so that they do not affect the next user: HTTP %d',
    async (status) => {
      reply = ({ call }) => {
        if (call !== REFRESH) abortAllRunningTasksOfSession();
        return { status, body: { message: 'late' } };
      };
      const change = apiClient.post('/v1/check', {}).then(() => apiClient.post('/v1/change', {}));
      expect(await getError(change)).toBeInstanceOf(AbortedError);
      expect(calls()).toEqual(['POST /v1/check']);
      expect(toast.error).not.toHaveBeenCalled();
    },
  );
});

describe('a failed request', () => {
  const RAW = 'the error with its response';
  const missingBot = (status: number) => ({
    message: 'BotNotFound',
    cause: { code: 1009, message: 'BotNotFound', status },
  });
  const noBalance = {
    message: 'InsufficientBalance',
    cause: { code: 1200, message: 'InsufficientBalance' },
  };

  const SERVER_ERROR = i18n.t(SERVER_ERROR_TEXT, { defaultValue: SERVER_ERROR_TEXT });

  test.each<[number, object, object, string | null, unknown]>([
    [409, { message: 'm', toast: 't' }, {}, 't', RAW],
    [409, { message: 'm' }, { hideError: true }, 'm', RAW],
    [400, { message: 'm', error: 'e' }, { hideError: true }, null, RAW],
    [429, { message: 'm' }, { hideError: true }, null, RAW],
    [409, { message: 'm', error: { reason: 'r' } }, {}, 'm', { reason: 'r' }],
    [500, { message: 'Internal Server Error' }, {}, SERVER_ERROR, RAW],
    [503, { message: 'm', toast: 't' }, {}, 't', RAW],
    [502, {}, {}, null, RAW],
    [402, { message: 'm' }, { hideError: true }, 'm', noBalance],
    [402, { message: 'm' }, { hideErrorStatuses: [402] }, null, RAW],
    [404, { code: 1009, toast: 't' }, {}, null, missingBot(404)],
    [402, { message: 'BotNotFound' }, {}, null, missingBot(402)],
    [404, { message: 'BotChatNotFound' }, {}, null, RAW],
    [409, { message: 'BotSettingVersionConflict' }, {}, null, RAW],
    [403, { message: 'BotChatForbidden' }, {}, null, RAW],
    [409, { code: 1212, toast: 't' }, {}, null, RAW],
    [404, { message: 'm', error: { code: 1212 } }, {}, null, { code: 1212 }],
    [409, { error: { message: 'for the app' } }, {}, null, { message: 'for the app' }],
    [410, { message: 'm' }, {}, 'm', RAW],
  ])('HTTP %i %j with %j shows %j', async (status, body, options, text, expected) => {
    reply = () => ({ status, body });
    const failure = await getError(apiClient.get('/v1/a', {}, options));
    if (text) expect(toast.error).toHaveBeenCalledWith(text, { id: 'api-err-toast' });
    else expect(toast.error).not.toHaveBeenCalled();
    if (expected === RAW) expect(failure).toMatchObject({ response: { status, data: body } });
    else expect(failure).toMatchObject(expected as object);
  });

  test('has a mark if the data is deleted on the server', async () => {
    reply = () => ({ status: 410, body: { message: 'm' } });
    const failure = await getError(apiClient.delete('/v1/a', { hideErrorOnDeleted: true }));
    const response = { status: 410, success: false, hasDeletedOnServer: true };
    expect(failure).toMatchObject({ response });
    expect(toast.error).not.toHaveBeenCalled();
  });

  test.each<[string, Reply]>([
    ['a web page replaces the response', WEB_PAGE],
    ['the response is truncated', { text: '{"isApproved":tr' }],
  ])('counts as a network error if %s', async (_, answer) => {
    reply = () => answer;
    expect(isNetworkError(await getError(apiClient.delete('/v1/a')))).toBe(true);
    reply = () => ({ text: 'ok' });
    expect(await apiClient.delete('/v1/a')).toBe('ok');
  });

  test('counts as a network error if the response lacks a required field', async () => {
    for (const answer of [{ text: '' }, { body: null }, { body: {} }, { body: { id: '' } }]) {
      reply = () => answer;
      expect(isNetworkError(await getError(apiClient.post('/v1/a', {}, { needs: 'id' })))).toBe(
        true,
      );
    }
    received.length = 0;
    reply = () => (received.length < 2 ? { text: '' } : { body: { id: 'job' } });
    const order = { needs: 'id', isRepeatable: true };
    expect(await apiClient.post('/v1/a', {}, order)).toEqual({ id: 'job' });
  });

  test('is retried without a response, if that is safe and the device is online', async () => {
    jest.spyOn(console, 'error').mockImplementation();
    reply = () => (received.length < 2 ? 'hang up' : { body: { ok: true } });
    expect(await apiClient.get('/v1/a', { page: 1, none: undefined })).toEqual({ ok: true });
    expect(calls()).toEqual(['GET /v1/a?page=1', 'GET /v1/a?page=1']);

    received.length = 0;
    expect(await getError(apiClient.post('/v1/buy'))).toMatchObject({ message: 'Network Error' });
    expect(calls()).toEqual(['POST /v1/buy']);

    received.length = 0;
    await apiClient.put('/v1/name', { name: 'Ann' }, { isRepeatable: true });
    expect(calls()).toEqual(['PUT /v1/name', 'PUT /v1/name']);

    received.length = 0;
    onlineManager.setOnline(false);
    expect(await getError(apiClient.get('/v1/a'))).toMatchObject({ message: 'Network Error' });
    expect(calls()).toEqual(['GET /v1/a']);
    onlineManager.setOnline(true);
  });
});

describe('headers', () => {
  afterEach(() => {
    apiClient.setCustomVersion(' ');
    apiClient.switchEnv('prod');
  });

  test.each([
    ['prod', '/v1/gift/list', undefined],
    ['beta', '/v1/gift/list', 'gift'],
    ['prod', '/v1/a', 'mine'],
    ['test', '/v1/a', 'mine'],
  ] as const)('have the custom version for %s %s', async (environment, path, version) => {
    apiClient.setCustomVersion(' mine ');
    apiClient.switchEnv(environment);
    apiClient.setEnv(address);
    await apiClient.get(path);
    expect(received[0]?.headers['x-custom-version']).toBe(version);
  });

  test('do not identify the user to the file storage, and keep the boundary of a form', async () => {
    await signIn('old');
    apiClient.updateUserId('u1');
    const uploadUrl = `${address}/vendor`;
    Object.assign(settings, { storageUploadUrl: uploadUrl });
    reply = () => ({ status: 401 });
    const form = new FormData();
    form.append('token', 'upload');
    const headers = { 'Content-Type': 'multipart/form-data' };
    await getError(apiClient.post(uploadUrl, form, { headers }));

    expect(calls()).toEqual(['POST /vendor']);
    expect(received[0]?.headers).not.toHaveProperty('x-zarp-access-token');
    expect(received[0]?.headers).not.toHaveProperty('x-zarp-user-id');
    expect(received[0]?.headers['content-type']).toMatch(/^multipart\/form-data; ?boundary=/);
  });

  test('have a new device id and no user after a sign-out', async () => {
    await signIn('old');
    apiClient.updateUserId('u1');
    await apiClient.get('/v1/a');
    apiClient.clearToken();
    await apiClient.get('/v1/a');
    const [before, after] = received.map(({ headers }) => headers);
    expect(before).toMatchObject({ 'x-zarp-user-id': 'u1', 'x-zarp-access-token': 'access-old' });
    expect(after?.['x-zarp-access-token']).toBe('');
    expect(after).not.toHaveProperty('x-zarp-user-id');
    expect(after?.['x-zarp-device-id']).toBe(localStorage.getItem('x-zarp-device-id'));
    expect(after?.['x-zarp-device-id']).not.toBe(before?.['x-zarp-device-id']);
  });
});
