export type SqlValue = string | number | null;

/** One row, keyed by column name. */
export type SqlRow = Record<string, SqlValue>;

export interface RunResult {
  /** How many rows the statement changed. */
  changes: number;
}

/** Where statements go. Parameters are bound in order to the question marks. */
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

/** The connection as a driver offers it: one call at a time, without a queue. */
export interface Driver extends Connection {
  close(): Promise<void>;
}

/** An open database file. Its calls run one after the other, in the order in which they came. */
export interface Database extends Driver {
  /**
   * Runs the work between BEGIN and COMMIT, and takes everything back when it fails. Nothing else
   * reaches the file meanwhile, so the work uses only the connection that it is given, and never
   * waits for the network.
   */
  transaction<Result>(work: (connection: Connection) => Promise<Result>): Promise<Result>;
}
