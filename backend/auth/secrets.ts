import { createHash, randomBytes, randomInt } from 'node:crypto';

export const createToken = () => randomBytes(32).toString('base64url');

export const createNumericCode = (digitCount: number) =>
  String(randomInt(10 ** digitCount)).padStart(digitCount, '0');

/** Returns the hash of a secret. The database only contains hashes. */
export const hash = (secret: string) => createHash('sha256').update(secret).digest('hex');
