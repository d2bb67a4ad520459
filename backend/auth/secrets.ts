import { createHash, randomBytes, randomInt } from 'node:crypto';

export const createToken = () => randomBytes(32).toString('base64url');

export const createNumericCode = (digitCount: number) =>
  String(randomInt(10 ** digitCount)).padStart(digitCount, '0');

/**
 * Hashes a token or code before it is stored. A copy of the database then contains no valid tokens.
 */
export const hashSecret = (secret: string) => createHash('sha256').update(secret).digest('hex');
