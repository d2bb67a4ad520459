import type { Connection, Database } from '@/platform/database';
import { createQueue } from '@/platform/queue';
import { getDatabase } from '../db/connection';

/** Where operations send their statements: to the database, or into a transaction that runs. */
export type Source = Connection & Partial<Pick<Database, 'transaction'>>;

/** The database that is open when a statement comes. */
export const openSource: Source = {
  execute: async (script) => (await getDatabase()).execute(script),
  run: async (text, params) => (await getDatabase()).run(text, params),
  first: async (text, params) => (await getDatabase()).first(text, params),
  all: async (text, params) => (await getDatabase()).all(text, params),
  transaction: async (work) => (await getDatabase()).transaction(work),
};

/** Runs the work as one transaction, or as a part of the one that runs. */
export const atomically = <Result>(
  source: Source,
  work: (source: Source) => Promise<Result>,
): Promise<Result> =>
  source.transaction
    ? source.transaction((connection) => work(oneByOne(connection)))
    : work(source);

/** A connection takes one call at a time, and some operations read two things at once. */
function oneByOne(connection: Connection): Connection {
  const queueCall = createQueue();
  return {
    execute: (script) => queueCall(() => connection.execute(script)),
    run: (text, params) => queueCall(() => connection.run(text, params)),
    first: (text, params) => queueCall(() => connection.first(text, params)),
    all: (text, params) => queueCall(() => connection.all(text, params)),
  };
}
