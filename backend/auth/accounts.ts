import { randomUUID } from 'node:crypto';
import type { BackendContext } from '../context';
import { deleteAccountFiles } from '../files/storedFiles';
import { ApiError } from '../http/errors';
import type { ApiRequest } from '../http/route';
import { addWelcomeContent } from '../seed/addWelcomeContent';
import { readProfile } from '../user/profiles';
import { createToken, hashSecret } from './secrets';
import { startSession } from './sessions';

/** The identities with which users sign in. Each kind is a column of the table `users`. */
type IdentityKind = 'email' | 'phone' | 'google_id' | 'apple_id';

const CANCEL_DELETION_TOKEN_TTL_MS = 10 * 60_000;
const HOUR_MS = 60 * 60_000;

interface Account {
  id: string;
  endsAt: number | null;
}

export const findAccount = ({ db }: BackendContext, kind: IdentityKind, identity: string) =>
  db.prepare(`SELECT id, ends_at AS endsAt FROM users WHERE ${kind} = ?`).get(identity) as
    Account | undefined;

/**
 * Signs the user in, and creates an account for new users. The caller must have verified that the
 * identity, such as an e-mail address, belongs to the user.
 */
export function signIn(
  context: BackendContext,
  request: ApiRequest,
  kind: IdentityKind,
  identity: string,
) {
  runDueAccountDeletions(context);
  const existingAccount = findAccount(context, kind, identity);
  if (existingAccount?.endsAt) {
    throw new ApiError(403, 'AccountBeingCancelled', {
      code: 1004,
      extra: { abortCancellationToken: createCancelDeletionToken(context, existingAccount.id) },
    });
  }
  const userId = existingAccount?.id ?? createAccount(context, request, kind, identity);
  return startUserSession(context, request, userId, !existingAccount);
}

function startUserSession(
  context: BackendContext,
  request: ApiRequest,
  userId: string,
  isSignUp: boolean,
) {
  startSession(context, request, userId);
  return { isSignUp, profile: readProfile(context, request.origin, userId) };
}

function createAccount(
  context: BackendContext,
  request: ApiRequest,
  kind: IdentityKind,
  identity: string,
): string {
  const id = randomUUID();
  context.db.transaction(() => {
    context.db
      .prepare(`INSERT INTO users (id, ${kind}, profile, created_at) VALUES (?, ?, ?, ?)`)
      .run(id, identity, JSON.stringify({ languageCode: request.locale }), context.now());
    addWelcomeContent(context, id, request.locale);
  })();
  return id;
}

/**
 * Schedules the deletion of an account. Until the deletion, the owner can sign in again to cancel
 * it.
 */
export function scheduleAccountDeletion(
  { db, now }: BackendContext,
  userId: string,
  delaySeconds: number,
): void {
  db.transaction(() => {
    db.prepare('UPDATE users SET ends_at = ? WHERE id = ?').run(
      now() + delaySeconds * 1000,
      userId,
    );
    db.prepare('DELETE FROM sessions WHERE user_id = ?').run(userId);
  })();
}

function createCancelDeletionToken({ db, now }: BackendContext, userId: string): string {
  const token = createToken();
  db.prepare(
    'INSERT INTO one_time_tokens (hash, user_id, purpose, expires_at) VALUES (?, ?, ?, ?)',
  ).run(hashSecret(token), userId, 'abort-cancellation', now() + CANCEL_DELETION_TOKEN_TTL_MS);
  return token;
}

export function cancelDeletionAndSignIn(
  context: BackendContext,
  request: ApiRequest,
  token: string,
) {
  const tokenOwner = context.db
    .prepare(
      `DELETE FROM one_time_tokens
       WHERE hash = ? AND purpose = 'abort-cancellation' AND expires_at > ?
       RETURNING user_id AS userId`,
    )
    .get(hashSecret(token), context.now()) as { userId: string } | undefined;
  if (!tokenOwner) throw new ApiError(400, 'TokenExpired', { toast: 'codeExpired' });
  context.db.prepare('UPDATE users SET ends_at = NULL WHERE id = ?').run(tokenOwner.userId);
  return startUserSession(context, request, tokenOwner.userId, false);
}

function runDueAccountDeletions(context: BackendContext): void {
  const dueIds = context.db
    .prepare('SELECT id FROM users WHERE ends_at <= ?')
    .pluck()
    .all(context.now()) as string[];
  for (const id of dueIds) {
    deleteAccountFiles(context, id, () =>
      context.db.prepare('DELETE FROM users WHERE id = ?').run(id),
    );
  }
}

/**
 * Deletes accounts whose scheduled deletion is due, immediately and then every hour until the
 * database is closed.
 */
export function startAccountDeletionTimer(context: BackendContext): void {
  runDueAccountDeletions(context);
  const timer = setInterval(() => {
    if (context.db.open) runDueAccountDeletions(context);
    else clearInterval(timer);
  }, HOUR_MS);
  // The cast is needed because the app's types declare the result of `setInterval` as a number, as
  // in browsers.
  (timer as unknown as NodeJS.Timeout).unref();
}
