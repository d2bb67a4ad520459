import { AxiosError, AxiosHeaders, type InternalAxiosRequestConfig } from 'axios';
import { formatLogArgs } from './formatLogArgs';
import { redactSecrets } from './redact';

const TOKEN = 'f3a9-session-81c2';
const JWT = 'eyJhbGciOi.eyJzdWIiOiIx.c2lnbmF0dXJl';
const feedbackPage = `https://help.example/feedback?a_token=${TOKEN}&r_token=${TOKEN}&version=1.13.0`;

function failedRequest(): AxiosError {
  const headers = new AxiosHeaders({ 'x-zarp-access-token': TOKEN });
  const config = {
    method: 'post',
    url: '/v1/ai/text/check',
    headers,
    data: '{"text":"a private message"}',
  } as InternalAxiosRequestConfig;
  class SentRequest {
    _headers = { 'x-zarp-access-token': TOKEN };
  }
  return new AxiosError('Request failed', 'ERR_BAD_REQUEST', config, new SentRequest(), {
    status: 400,
    statusText: '',
    data: {
      code: 1004,
      message: 'TextRefused',
      accessToken: TOKEN,
      error: '"a private message" is not allowed',
    },
    headers,
    config,
    request: new SentRequest(),
  });
}

it.each<[string, unknown]>([
  ['a failed request', failedRequest()],
  ['the cause of an error', new Error('Upload failed', { cause: failedRequest() })],
  ['a stored pair', { session: [{ refreshToken: TOKEN }] }],
  ['a map', new Map([['reply', { 'x-zarp-refresh-token': TOKEN }]])],
  ['an address', `Opened ${feedbackPage}`],
  ['an address inside another', `/webview?url=${encodeURIComponent(feedbackPage)}`],
  ['JSON text', JSON.stringify({ token: TOKEN })],
  ['JSON text inside JSON text', JSON.stringify({ body: JSON.stringify({ token: TOKEN }) })],
  ['JSON text with a quote in the password', JSON.stringify({ password: `it's "\\${TOKEN}` })],
  [
    'the same inside JSON text',
    JSON.stringify({ body: JSON.stringify({ password: `it's "\\${TOKEN}` }) }),
  ],
  ['a header line', `Authorization: Bearer ${TOKEN}`],
  ['a signed token', `Signed in with ${JWT}`],
])('removes the tokens from %s', (_, value) => {
  const shown = redactSecrets(value);
  const text = `${formatLogArgs([shown])} ${JSON.stringify(shown)} ${(shown as Error).stack}`;
  expect(text).not.toContain(TOKEN);
  expect(text).not.toContain(JWT);
});

it('keeps the path, the status and the error code of a failed request, but no texts', () => {
  const shown = redactSecrets(failedRequest());
  expect(shown).toMatchObject({
    message: 'Request failed',
    code: 'ERR_BAD_REQUEST',
    config: { method: 'post', url: '/v1/ai/text/check' },
    response: { status: 400, data: { code: 1004, message: 'TextRefused' } },
  });
  expect(JSON.stringify(shown)).not.toContain('private message');
});

it('returns values without secrets unchanged', () => {
  const circle: Record<string, unknown> = { maxTokens: 4096, token: '', retries: 2 };
  circle.self = circle;
  const values = [circle, new Error('Invalid token: expired'), 'No refresh token available', null];
  expect(values.map(redactSecrets).every((value, i) => value === values[i])).toBe(true);
});

it('copies circular references', () => {
  const circle: Record<string, unknown> = { accessToken: TOKEN };
  circle.self = circle;
  const shown = redactSecrets(circle);
  expect(shown.self).toBe(shown);
  expect(shown.accessToken).not.toBe(TOKEN);
});
