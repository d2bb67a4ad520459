/*
 * Runs a real backend for tests and talks to it over HTTP. Each start gets a new temporary
 * directory, so backends do not share data. Login codes are caught in a map instead of being
 * printed, which lets `signIn` complete the email login by itself. Call `stop` at the end to
 * remove the data.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BackendOptions } from '../context';
import { startBackend } from '../index';

export interface TestResponse {
  status: number;
  headers: Headers;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- tests read any response
  body: any;
}

export interface TestClient {
  tokens: { access: string; refresh: string };
  uid: string;
  call(method: string, path: string, body?: object): Promise<TestResponse>;
}

/** Starts a backend with its own data and a clock that tests can move. */
export async function startTestBackend(options: BackendOptions = {}) {
  const dataDir = mkdtempSync(join(tmpdir(), 'ombrin-backend-'));
  const codes = new Map<string, string>();
  // An object, so that the backend sees later changes: after `clock.ahead = 60_000`, its time is
  // one minute ahead.
  const clock = { ahead: 0 };
  // Port 0 lets the system choose a free port, so requests must use `backend.url`. `options` comes
  // last and can replace any default.
  const backend = await startBackend({
    port: 0,
    dataDir,
    quiet: true,
    printCode: (address, code) => codes.set(address, code),
    now: () => Date.now() + clock.ahead,
    ...options,
  });

  async function send(
    method: string,
    path: string,
    body?: object,
    headers: Record<string, string> = {},
  ): Promise<TestResponse> {
    const response = await fetch(backend.url + path, {
      method,
      headers,
      body: body && JSON.stringify(body),
    });
    const text = await response.text();
    // Other answers, such as HTML pages, stay plain text.
    const isJson = response.headers.get('content-type')?.includes('json');
    return {
      status: response.status,
      headers: response.headers,
      body: isJson ? JSON.parse(text) : text,
    };
  }

  async function signIn(
    email: string,
    locale = 'en',
  ): Promise<TestClient & { reply: TestResponse }> {
    await send('POST', '/v1/auth/loginOrSignup/email/get', { email });
    // The first request must finish before this line, because it makes the backend report the
    // code.
    const code = codes.get(email);
    const path = '/v1/auth/loginOrSignup/email/verify';
    const reply = await send('POST', path, { email, code }, { 'x-locale': locale });
    const tokens = {
      access: reply.headers.get('x-zarp-access-token') ?? '',
      refresh: reply.headers.get('x-zarp-refresh-token') ?? '',
    };
    return {
      reply,
      tokens,
      uid: reply.body.profile?.uid,
      call: (method, path, body) =>
        send(method, path, body, { 'x-zarp-access-token': tokens.access, 'x-locale': locale }),
    };
  }

  return {
    url: backend.url,
    codes,
    clock,
    send,
    signIn,
    stop: async () => {
      // Close the backend first, so that it no longer uses the directory when it is deleted.
      await backend.close();
      rmSync(dataDir, { recursive: true, force: true });
    },
  };
}

export type TestBackend = Awaited<ReturnType<typeof startTestBackend>>;
