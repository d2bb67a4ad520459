import { generateKeyPairSync, sign } from 'node:crypto';
import { identityTokenIssuers, verifyIdentityTokenAndGetUserId } from './identityTokens';

const now = Date.parse('2026-01-01');
const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
const validClaims = {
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

const readToken = (token: string, clientIds = ['our-app']) =>
  verifyIdentityTokenAndGetUserId(identityTokenIssuers.google, clientIds, token, now);

it('accepts a token that the issuer has signed for this app', async () => {
  expect(await readToken(makeToken(validClaims))).toBe('anna');
});

it.each([
  ['made for another app', makeToken({ ...validClaims, aud: 'other-app' })],
  ['of another issuer', makeToken({ ...validClaims, iss: 'https://example.com' })],
  ['that has expired', makeToken({ ...validClaims, exp: now / 1000 - 1 })],
  ['without a signature method', makeToken(validClaims, 'none')],
  [
    'with other claims than were signed',
    makeToken(validClaims).replace(/\.[^.]+\./, `.${encode({ ...validClaims, sub: 'eve' })}.`),
  ],
  ['that is none', 'token'],
])('refuses a token %s', async (_what, token) => {
  await expect(readToken(token)).rejects.toMatchObject({ message: 'IdentityTokenInvalid' });
});

it('does not call a token invalid if the keys of its issuer cannot be loaded', async () => {
  jest.spyOn(global, 'fetch').mockRejectedValueOnce(new TypeError('fetch failed'));
  await expect(
    verifyIdentityTokenAndGetUserId(
      identityTokenIssuers.apple,
      ['our-app'],
      makeToken(validClaims),
      now,
    ),
  ).rejects.toThrow('fetch failed');
});

it('refuses every token while no client id is set', async () => {
  await expect(readToken(makeToken(validClaims), [])).rejects.toMatchObject({
    message: 'SignInUnavailable',
  });
});
