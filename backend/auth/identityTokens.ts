import { createRemoteJWKSet, errors, jwtVerify } from 'jose';
import { ApiError } from '../http/errors';

interface TokenIssuer {
  names: string[];
  /**
   * The issuer's public keys. Fetched on first use, and again when the issuer signs with a new key.
   */
  keys: ReturnType<typeof createRemoteJWKSet>;
}

const createKeyFetcher = (address: string) => createRemoteJWKSet(new URL(address));

export const identityTokenIssuers = {
  google: {
    names: ['https://accounts.google.com', 'accounts.google.com'],
    keys: createKeyFetcher('https://www.googleapis.com/oauth2/v3/certs'),
  },
  apple: {
    names: ['https://appleid.apple.com'],
    keys: createKeyFetcher('https://appleid.apple.com/auth/keys'),
  },
} satisfies Record<string, TokenIssuer>;

/**
 * Whether the token could not be checked, because fetching the issuer's keys has failed. The token
 * may be valid.
 */
const isIssuerDown = (error: unknown): boolean =>
  !(error instanceof errors.JOSEError) ||
  error instanceof errors.JWKSTimeout ||
  error.code === errors.JOSEError.code;

/**
 * Verifies an identity token, such as a token from Apple, and returns the user's id at the issuer.
 * Rejects tokens that were issued for other apps.
 */
export async function verifyIdentityTokenAndGetUserId(
  issuer: TokenIssuer,
  clientIds: string[],
  token: string,
  now: number,
): Promise<string> {
  if (clientIds.length === 0) {
    throw new ApiError(400, 'SignInUnavailable', { toast: 'signInUnavailable' });
  }
  try {
    const { payload } = await jwtVerify(token, issuer.keys, {
      algorithms: ['RS256'],
      issuer: issuer.names,
      audience: clientIds,
      currentDate: new Date(now),
      requiredClaims: ['sub', 'exp'],
    });
    return payload.sub!;
  } catch (error) {
    if (isIssuerDown(error)) throw error;
    throw new ApiError(400, 'IdentityTokenInvalid', { toast: 'codeWrong' });
  }
}
