export type SqlValue = string | number | null;

export type SqlRow = Record<string, SqlValue>;

export interface SqlRunResult {
  changes: number;
}

/**
 * Runs SQL statements. The parameters replace the question marks in the statement, in the same
 * order.
 */
export interface DatabaseConnection {
  /** Runs a script of one or more statements without parameters. */
  execute(script: string): Promise<void>;
  run(sql: string, params?: readonly SqlValue[]): Promise<SqlRunResult>;
  first<Row extends object = SqlRow>(
    sql: string,
    params?: readonly SqlValue[],
  ): Promise<Row | null>;
  all<Row extends object = SqlRow>(sql: string, params?: readonly SqlValue[]): Promise<Row[]>;
}

/**
 * A connection that the caller can close. Wait for each call to end before the next one, unless the
 * connection is a `TransactionalDatabase`, which queues its calls.
 */
export interface ClosableDatabaseConnection extends DatabaseConnection {
  close(): Promise<void>;
}

/** An open database file. Calls are queued, so that concurrent calls are safe. */
export interface TransactionalDatabase extends ClosableDatabaseConnection {
  /**
   * Runs `work` as one transaction, which is rolled back if `work` rejects. All other calls wait
   * for the end of the transaction, so `work` must use only the connection that it receives, and
   * not wait for the network.
   */
  transaction<Result>(work: (connection: DatabaseConnection) => Promise<Result>): Promise<Result>;
}
