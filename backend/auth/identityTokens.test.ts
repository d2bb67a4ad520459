import { generateKeyPairSync, sign } from 'node:crypto';
import { issuers, readIdentityToken } from './identityTokens';

const now = Date.parse('2026-01-01');
const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
const genuine = {
  iss: 'https://accounts.google.com',
  aud: 'our-app',
  sub: 'anna',
  exp: now / 1000 + 60,
};

const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');

function makeToken(claims: object, alg = 'RS256') {
  const content = `${encode({ alg, kid: 'key-1' })}.${encode(claims)}`;
  return `${content}.${sign('sha256', Buffer.from(content), privateKey).toString('base64url')}`;
}

beforeAll(() => {
  const keys = [{ ...publicKey.export({ format: 'jwk' }), kid: 'key-1' }];
  jest.spyOn(global, 'fetch').mockImplementation(async () => Response.json({ keys }));
});
afterAll(() => jest.restoreAllMocks());

const read = (token: string, clientIds = ['our-app']) =>
  readIdentityToken(issuers.google, clientIds, token, now);

it('accepts a token that the issuer has signed for this app', async () => {
  expect(await read(makeToken(genuine))).toBe('anna');
});

it.each([
  ['made for another app', makeToken({ ...genuine, aud: 'other-app' })],
  ['of another issuer', makeToken({ ...genuine, iss: 'https://example.com' })],
  ['that has expired', makeToken({ ...genuine, exp: now / 1000 - 1 })],
  ['without a signature method', makeToken(genuine, 'none')],
  [
    'with other claims than were signed',
    makeToken(genuine).replace(/\.[^.]+\./, `.${encode({ ...genuine, sub: 'eve' })}.`),
  ],
  ['that is none', 'token'],
])('refuses a token %s', async (_what, token) => {
  await expect(read(token)).rejects.toMatchObject({ message: 'IdentityTokenInvalid' });
});

it('does not call a token invalid if the keys of its issuer cannot be loaded', async () => {
  jest.spyOn(global, 'fetch').mockRejectedValueOnce(new TypeError('fetch failed'));
  await expect(
    readIdentityToken(issuers.apple, ['our-app'], makeToken(genuine), now),
  ).rejects.toThrow('fetch failed');
});

it('refuses every token while no client id is set', async () => {
  await expect(read(makeToken(genuine), [])).rejects.toMatchObject({
    message: 'SignInUnavailable',
  });
});
