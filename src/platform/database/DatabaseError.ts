/**
 * Why SQLite refused. Only "damaged" says something about the file itself; the others pass, and
 * the same call may succeed later.
 */
export type DatabaseFailure = 'damaged' | 'busy' | 'io' | 'full' | 'closed' | 'other';

const FAILURES: [RegExp, DatabaseFailure][] = [
  [/disk image is malformed|malformed database schema|file is not a database/i, 'damaged'],
  [/database (table |schema )?is locked|NoModificationAllowedError/i, 'busy'],
  [/database or disk is full|QuotaExceededError/i, 'full'],
  [/disk I\/O error|unable to open database/i, 'io'],
];

export class DatabaseError extends Error {
  override readonly name = 'DatabaseError';

  constructor(
    message: string,
    readonly failure: DatabaseFailure,
    options?: { cause?: unknown },
  ) {
    super(message, options);
  }

  /**
   * The drivers agree on SQLite's own words only: one hands on the result code, one spoils it,
   * and one keeps it to itself.
   */
  static from(cause: unknown): DatabaseError {
    if (cause instanceof DatabaseError) return cause;
    const words = String(cause);
    const failure = FAILURES.find(([pattern]) => pattern.test(words))?.[1] ?? 'other';
    return new DatabaseError(cause instanceof Error ? cause.message : words, failure, { cause });
  }
}
