import { createHash, randomBytes, randomInt } from 'node:crypto';

export const createToken = () => randomBytes(32).toString('base64url');

export const createCode = (digitCount: number) =>
  String(randomInt(10 ** digitCount)).padStart(digitCount, '0');

/** Only hashes of secrets are stored. */
export const hash = (secret: string) => createHash('sha256').update(secret).digest('hex');
