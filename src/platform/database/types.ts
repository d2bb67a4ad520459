export type SqlValue = string | number | null;

/** A row, as an object with the column names as keys. */
export type SqlRow = Record<string, SqlValue>;

export interface RunResult {
  /** How many rows the statement changed. */
  changes: number;
}

/** Runs SQL statements. The parameters replace the question marks in their order. */
export interface Connection {
  /** Runs a script of one or more statements without parameters. */
  execute(script: string): Promise<void>;
  run(sql: string, params?: readonly SqlValue[]): Promise<RunResult>;
  first<Row extends object = SqlRow>(
    sql: string,
    params?: readonly SqlValue[],
  ): Promise<Row | null>;
  all<Row extends object = SqlRow>(sql: string, params?: readonly SqlValue[]): Promise<Row[]>;
}

/** A connection without a queue. The next call must wait for the end of the previous one. */
export interface Driver extends Connection {
  close(): Promise<void>;
}

/** An open database file. Concurrent calls are queued, and run one after another. */
export interface Database extends Driver {
  /**
   * Runs the work as one transaction, and reverts it if the work rejects. Other calls wait until its
   * end. So the work must only use the connection that it receives, and must not wait for the network.
   */
  transaction<Result>(work: (connection: Connection) => Promise<Result>): Promise<Result>;
}
