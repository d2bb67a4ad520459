import { randomInt } from 'node:crypto';
import { z } from 'zod';
import type { BackendContext } from '../context';
import { ApiError, notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { hashSecret } from './secrets';

const DAY_SECONDS = 24 * 60 * 60;
const ACCOUNT_LINKING_TOKEN_PURPOSE = 'join-accounts';

/**
 * The characters of the codes that link two accounts. Similar characters, such as O and 0, are
 * missing, because people type these codes.
 */
const ACCOUNT_LINKING_CODE_CHARACTERS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';
const ACCOUNT_LINKING_CODE_LENGTH = 10;

const createAccountLinkingCode = () =>
  Array.from(
    { length: ACCOUNT_LINKING_CODE_LENGTH },
    () => ACCOUNT_LINKING_CODE_CHARACTERS[randomInt(ACCOUNT_LINKING_CODE_CHARACTERS.length)],
  ).join('');

const accountLinkingRequestSchema = z.object({
  code: z
    .string()
    .max(100)
    .transform((text) => text.trim().toUpperCase()),
});

/**
 * Routes that link a user's account to an account of the sibling app. This server has no accounts
 * of that app, so it links two of its own accounts.
 */
export function createAccountLinkingRoutes({ db, now }: BackendContext): Route[] {
  const readNickname = (uid: string) =>
    db
      .prepare(`SELECT coalesce(profile ->> 'nickname', '') FROM users WHERE id = ?`)
      .pluck()
      .get(uid) as string | undefined;

  function findCodeOwner(code: string): string {
    const owner = db
      .prepare(
        'SELECT user_id FROM one_time_tokens WHERE hash = ? AND purpose = ? AND expires_at > ?',
      )
      .pluck()
      .get(hashSecret(code), ACCOUNT_LINKING_TOKEN_PURPOSE, now()) as string | undefined;
    if (!owner) throw new ApiError(400, 'CodeWrong', { toast: 'codeWrong' });
    return owner;
  }

  return [
    createAuthenticatedRoute('POST', '/v1/auth/bind/uid2/code', ({ body, userId }) => {
      const { ttl } = body(
        z.object({
          ttl: z
            .number()
            .int()
            .min(1)
            .max(90 * DAY_SECONDS),
        }),
      );
      const code = createAccountLinkingCode();
      db.prepare(
        'INSERT INTO one_time_tokens (hash, user_id, purpose, expires_at) VALUES (?, ?, ?, ?)',
      ).run(hashSecret(code), userId, ACCOUNT_LINKING_TOKEN_PURPOSE, now() + ttl * 1000);
      return { code };
    }),
    createAuthenticatedRoute('POST', '/v1/auth/bind/uid2/check', ({ body }) => ({
      nickname: readNickname(findCodeOwner(body(accountLinkingRequestSchema).code)),
    })),
    createAuthenticatedRoute('POST', '/v1/auth/bind/uid2/verify', ({ body, userId }) => {
      const { code } = body(accountLinkingRequestSchema);
      const owner = findCodeOwner(code);
      db.transaction(() => {
        db.prepare('DELETE FROM one_time_tokens WHERE hash = ?').run(hashSecret(code));
        db.prepare(`UPDATE users SET profile = json_set(profile, '$.uid2', ?) WHERE id = ?`).run(
          owner,
          userId,
        );
      })();
    }),
    createAuthenticatedRoute('POST', '/v1/user/profile/public', ({ body }) => {
      const nickname = readNickname(body(z.object({ uid: z.string() })).uid);
      if (nickname === undefined) throw notFound('UserNotFound');
      return { nickname };
    }),
  ];
}
