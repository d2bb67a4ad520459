import { createPublicKey, verify } from 'node:crypto';
import type { JsonWebKey } from 'node:crypto';
import { ApiError } from '../http/errors';

interface Issuer {
  names: string[];
  keysUrl: string;
}

export const issuers = {
  google: {
    names: ['https://accounts.google.com', 'accounts.google.com'],
    keysUrl: 'https://www.googleapis.com/oauth2/v3/certs',
  },
  apple: {
    names: ['https://appleid.apple.com'],
    keysUrl: 'https://appleid.apple.com/auth/keys',
  },
} satisfies Record<string, Issuer>;

const refuse = () => new ApiError(400, 'IdentityTokenInvalid', { toast: 'codeWrong' });

/** The subject of a signed identity token that the issuer made for one of our client ids. */
export async function readIdentityToken(
  issuer: Issuer,
  clientIds: string[],
  token: string,
  now: number,
): Promise<string> {
  if (clientIds.length === 0) {
    throw new ApiError(400, 'SignInUnavailable', { toast: 'signInUnavailable' });
  }
  const [head = '', payload = '', signature = ''] = token.split('.');
  const { kid, alg } = decode(head);
  const claims = decode(payload);
  const reply = await fetch(issuer.keysUrl);
  const { keys } = (await reply.json()) as { keys: (JsonWebKey & { kid: string })[] };
  const key = keys.find((one) => one.kid === kid);
  const isGenuine =
    key !== undefined &&
    alg === 'RS256' &&
    verify(
      'sha256',
      Buffer.from(`${head}.${payload}`),
      createPublicKey({ key, format: 'jwk' }),
      Buffer.from(signature, 'base64url'),
    );
  const isForUs =
    issuer.names.includes(String(claims.iss)) &&
    clientIds.includes(String(claims.aud)) &&
    Number(claims.exp) * 1000 > now;
  if (!isGenuine || !isForUs || typeof claims.sub !== 'string') throw refuse();
  return claims.sub;
}

function decode(part: string): Record<string, unknown> {
  try {
    return JSON.parse(Buffer.from(part, 'base64url').toString()) as Record<string, unknown>;
  } catch {
    throw refuse();
  }
}
