import { createHash, randomBytes, randomInt } from 'node:crypto';

export const createToken = () => randomBytes(32).toString('base64url');

export const createCode = (digits: number) => String(randomInt(10 ** digits)).padStart(digits, '0');

/** Only hashes of secrets are stored. */
export const hash = (secret: string) => createHash('sha256').update(secret).digest('hex');
