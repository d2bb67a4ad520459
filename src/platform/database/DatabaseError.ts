/**
 * The reason why a call to the database has failed. "damaged" means that the file itself is
 * corrupt. After all other failures, the same call may succeed later.
 */
export type DatabaseFailure = 'damaged' | 'busy' | 'io' | 'full' | 'closed' | 'other';

const FAILURE_PATTERNS: [RegExp, DatabaseFailure][] = [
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
   * Converts an error of a database driver. Recognises the kind of failure by SQLite's message,
   * because not all drivers return a correct error code.
   */
  static from(cause: unknown): DatabaseError {
    if (cause instanceof DatabaseError) return cause;
    const text = String(cause);
    const failure = FAILURE_PATTERNS.find(([pattern]) => pattern.test(text))?.[1] ?? 'other';
    return new DatabaseError(cause instanceof Error ? cause.message : text, failure, { cause });
  }
}
