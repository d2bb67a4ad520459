import type { DatabaseConnection, SqlRow, SqlRunResult, SqlValue } from '@/platform/database';
import { getDatabase } from './connection';

/* Runs SQL in the message database, and opens the database if necessary. */

export const runSQL = async (
  text: string,
  params: readonly SqlValue[] = [],
): Promise<SqlRunResult> => (await getDatabase()).run(text, params);

export const getFirst = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row | null> => (await getDatabase()).first<Row>(text, params);

export const getAll = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row[]> => (await getDatabase()).all<Row>(text, params);

/**
 * Runs `work` as one transaction, which blocks all other access, so do not wait for the network in
 * `work`. Use only the connection that `work` receives: `runSQL`, for example, would wait forever.
 * Lint reports direct calls of such functions.
 */
export const withTransaction = async <Result>(
  work: (connection: DatabaseConnection) => Promise<Result>,
): Promise<Result> => (await getDatabase()).transaction(work);
