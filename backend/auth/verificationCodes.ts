import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createNumericCode, hashSecret } from './secrets';

const CODE_TTL_MS = 5 * 60_000;
const MAX_CODE_TRIES = 5;

interface StoredCode {
  codeHash: string;
  expiresAt: number;
  tries: number;
}

/** Sends a code to an e-mail address or phone number. The new code replaces an earlier one. */
export function sendVerificationCode(
  { db, now, printCode }: BackendContext,
  address: string,
  digitCount: number,
): void {
  const previousCode = readStoredSignInCode(db, address);
  // Keep the number of failed attempts. If each new code reset this number, an attacker could guess
  // without limit.
  const tries = previousCode && previousCode.expiresAt > now() ? previousCode.tries : 0;
  if (tries >= MAX_CODE_TRIES) throw new ApiError(429, 'TooManyTries', { toast: 'tooManyTries' });
  const code = createNumericCode(digitCount);
  db.prepare(
    `INSERT OR REPLACE INTO sign_in_codes (address, code_hash, expires_at, tries)
     VALUES (?, ?, ?, ?)`,
  ).run(address, hashSecret(address + code), now() + CODE_TTL_MS, tries);
  printCode(address, code);
}

/** Throws if the code is wrong. A correct code works only once. */
export function checkVerificationCode(
  { db, now }: BackendContext,
  address: string,
  code: string,
): void {
  const storedCode = readStoredSignInCode(db, address);
  if (!storedCode || storedCode.expiresAt <= now()) {
    throw new ApiError(400, 'CodeExpired', { toast: 'codeExpired' });
  }
  if (storedCode.tries >= MAX_CODE_TRIES) {
    throw new ApiError(429, 'TooManyTries', { toast: 'tooManyTries' });
  }
  if (storedCode.codeHash !== hashSecret(address + code)) {
    db.prepare('UPDATE sign_in_codes SET tries = tries + 1 WHERE address = ?').run(address);
    throw new ApiError(400, 'CodeWrong', { toast: 'codeWrong' });
  }
  db.prepare('DELETE FROM sign_in_codes WHERE address = ?').run(address);
}

const readStoredSignInCode = (db: BackendContext['db'], address: string) =>
  db
    .prepare(
      `SELECT code_hash AS codeHash, expires_at AS expiresAt, tries
       FROM sign_in_codes WHERE address = ?`,
    )
    .get(address) as StoredCode | undefined;
