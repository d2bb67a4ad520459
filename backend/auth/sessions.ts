import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import type { ApiRequest } from '../http/route';
import { createToken, hashSecret } from './secrets';

export interface SessionTokens {
  'x-zarp-access-token': string;
  'x-zarp-refresh-token': string;
}

/** How long a replaced access token stays valid, for requests that are in flight. */
const REPLACED_TOKEN_GRACE_PERIOD_MS = 60_000;

const createSessionTokens = (): SessionTokens => ({
  'x-zarp-access-token': createToken(),
  'x-zarp-refresh-token': createToken(),
});

/** Starts a session and sends its tokens as response headers. */
export function startSession(context: BackendContext, request: ApiRequest, userId: string): void {
  const tokens = createSessionTokens();
  context.db
    .prepare(
      `INSERT INTO sessions (user_id, access_hash, access_expires_at, refresh_hash)
       VALUES (?, ?, ?, ?)`,
    )
    .run(
      userId,
      hashSecret(tokens['x-zarp-access-token']),
      context.now() + context.accessTokenMs,
      hashSecret(tokens['x-zarp-refresh-token']),
    );
  for (const [name, value] of Object.entries(tokens)) request.setHeader(name, value);
}

/**
 * Returns the id of the user to whom the access token belongs. After a token refresh, the replaced
 * token stays valid for a short time, because some requests may still use it.
 */
export function findUserByAccessToken(
  { db, now }: BackendContext,
  token: string,
): string | undefined {
  return db
    .prepare(
      `SELECT user_id FROM sessions
       WHERE access_hash = :hash AND access_expires_at > :now
          OR previous_access_hash = :hash AND previous_access_expires_at > :now`,
    )
    .pluck()
    .get({ hash: hashSecret(token), now: now() }) as string | undefined;
}

/**
 * Issues new tokens for a session. The old refresh token stays valid until the app uses the new
 * one, because the app may never receive or store the new tokens.
 */
export function refreshSession(
  { db, now, accessTokenMs }: BackendContext,
  refreshToken: string,
): SessionTokens {
  const tokens = createSessionTokens();
  const { changes } = db
    .prepare(
      `UPDATE sessions SET
         previous_access_hash = access_hash,
         previous_access_expires_at = min(access_expires_at, :now + :grace),
         previous_refresh_hash = :old,
         access_hash = :access,
         access_expires_at = :now + :lifetime,
         refresh_hash = :refresh
       WHERE refresh_hash = :old OR previous_refresh_hash = :old`,
    )
    .run({
      now: now(),
      grace: REPLACED_TOKEN_GRACE_PERIOD_MS,
      lifetime: accessTokenMs,
      old: hashSecret(refreshToken),
      access: hashSecret(tokens['x-zarp-access-token']),
      refresh: hashSecret(tokens['x-zarp-refresh-token']),
    });
  if (changes === 0) throw new ApiError(401, 'RefreshTokenInvalid', { toast: 'sessionEnded' });
  return tokens;
}
