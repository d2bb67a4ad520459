import { reloadAppAsync } from 'expo';
import { logger } from '@/core/diagnostics';
import { noteStorageFull } from '@/core/state/storageFull';
import { closeBeforeRestart } from '@/core/updates/beforeRestart';
import {
  DatabaseError,
  deleteCompanions,
  deleteDatabase,
  isOutOfRoom,
  openDatabase,
  type Connection,
  type Database,
  type RunResult,
  type SqlRow,
  type SqlValue,
} from '@/platform/database';
import { isWeb } from '@/platform/device';
import { DEBUG_DB_LOGS } from './debugLogs';
import { enableWriteAheadLog } from './enableWriteAheadLog';
import { assertIntegrity } from './integrity';
import { forgetOwner } from './owner';
import { claimTab, requireTab } from './tabOwner';

const DATABASE_NAME = 'tascal_drizzle.db';

/** The open operation, running or finished, that all callers share. */
let opening: Promise<Database> | null = null;
let isReady = false;
/** Closing and deleting go one after the other, and an opening waits for them. */
let clearing: Promise<void> = Promise.resolve();

/** The app is about to start again. What is written until then waits beside the database. */
let isRestarting = false;

/** The one connection to the message database, opened when needed. */
export function getDatabase(): Promise<Database> {
  if (isRestarting) {
    return Promise.reject(new DatabaseError('The app starts again', 'closed'));
  }
  if (!opening) {
    const attempt = open();
    opening = attempt;
    attempt.catch(() => {
      if (opening === attempt) opening = null;
    });
  }
  return opening;
}

async function open(): Promise<Database> {
  await clearing;
  await requireTab();
  // eslint-disable-next-line house/no-late-steps -- a file opens here, not a screen
  const database = await openDatabase(DATABASE_NAME, noteFullDisk).catch((error: unknown) => {
    logger.error('[DB] Failed to open database:', error);
    throw error;
  });
  try {
    await enableWriteAheadLog(database);
    await assertIntegrity(database, 'quick_check');
    if (DEBUG_DB_LOGS) logger.log('[DB] Database opened');
    return database;
  } catch (error) {
    await close(database);
    throw error;
  }
}

/** What the user writes then waits beside the database, which a restart may not outlast. */
function noteFullDisk(error: unknown): void {
  if (!(error instanceof DatabaseError)) return;
  if (error.failure === 'full') noteStorageFull();
  if (error.failure === 'io') void isOutOfRoom().then((isFull) => isFull && noteStorageFull());
}

/** What goes on beside the one connection. The file is not deleted before it has ended. */
let besides: Promise<unknown> = Promise.resolve();

/**
 * Does long work over a connection of its own, so that nobody waits for it. Browsers let only one
 * in, and everything else waits there.
 */
export function workBeside(work: (database: Database) => Promise<void>): Promise<void> {
  const working = getDatabase().then(async (database) => {
    if (isWeb) return work(database);
    const own = await openDatabase(DATABASE_NAME);
    try {
      await own.execute('PRAGMA busy_timeout = 5000;');
      await work(own);
    } finally {
      await close(own);
    }
  });
  besides = working.catch(() => undefined);
  return working;
}

const close = (database: Database): Promise<void> =>
  database.close().catch((error: unknown) => {
    logger.error('[DB] Error closing database:', error);
  });

/** Says that the schema is up to date: from now on the chats live in the database. */
export function markDatabaseInitialized(): void {
  if (!opening) throw new Error('SQLite database not opened');
  isReady = true;
}

export const isDatabaseInitialized = (): boolean => isReady;

/** Ends the connection after what has been asked of it. The next caller opens a new one. */
export async function closeDatabase(): Promise<void> {
  const current = leave();
  clearing = clearing.then(async () => {
    const database = await current;
    if (database) await close(database);
  });
  await clearing;
}

closeBeforeRestart({
  close() {
    const wasReady = isReady;
    const closing = closeDatabase();
    // The chats live there still, and nowhere else.
    isReady = wasReady;
    isRestarting = true;
    return closing;
  },
  reopen() {
    isRestarting = false;
  },
});

/**
 * Takes out of the old file what must outlive it; there is nothing to read when that is damaged
 * from the start. What found no room beside the old file is put away by the function in the answer.
 */
type Save = (old: Database | null) => Promise<(() => Promise<void>) | void>;

/**
 * Deletes the file with everything in it and opens an empty one, which still lacks its tables.
 * The file stays when `save` cannot see what is in it; the answer says whether it is gone.
 */
export async function remakeDatabase(save?: Save): Promise<boolean> {
  const current = leave();
  clearing = clearing
    .then(async () => {
      await claimTab();
      // eslint-disable-next-line house/no-late-steps -- a file opens here, not a screen
      const old = (await current) ?? (save ? await openOld() : null);
      const saveLate = await save?.(old);
      if (old) await close(old);
      await besides;
      await deleteFiles();
      await saveLate?.();
    })
    .catch((error: unknown) => {
      logger.error('[DB] The old database stays:', error);
    });
  const isEmpty = (await getFirst('SELECT 1 FROM sqlite_master LIMIT 1')) === null;
  if (isEmpty) await forgetOwner();
  return isEmpty;
}

async function deleteFiles(): Promise<void> {
  await deleteDatabase(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] Failed to delete database:', error);
  });
  await deleteCompanions(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] cleanup wal/shm/journal failed', error);
  });
}

/** Without a look at its pages, which may be damaged in part. */
async function openOld(): Promise<Database | null> {
  try {
    return await openDatabase(DATABASE_NAME);
  } catch (error) {
    if (error instanceof DatabaseError && error.failure === 'damaged') return null;
    throw error;
  }
}

/** From here on callers get another connection. Answers the one that was open, if any. */
function leave(): Promise<Database | null> {
  const current = opening;
  opening = null;
  isReady = false;
  return current?.catch(() => null) ?? Promise.resolve(null);
}

/** Runs one statement. */
export const runSQL = async (text: string, params: readonly SqlValue[] = []): Promise<RunResult> =>
  (await getDatabase()).run(text, params);

export const getFirst = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row | null> => (await getDatabase()).first<Row>(text, params);

export const getAll = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row[]> => (await getDatabase()).all<Row>(text, params);

/**
 * Runs the work as one transaction. Everything else waits meanwhile, so the work uses only the
 * connection that it is given, and never waits for the network.
 */
export const withTransaction = async <Result>(
  work: (connection: Connection) => Promise<Result>,
): Promise<Result> => (await getDatabase()).transaction(work);

// While developing, the open file cannot pass on to the next version of this module.
(module as { hot?: { dispose(callback: () => void): void } }).hot?.dispose(() => {
  void reloadAppAsync('The message database has changed');
});
