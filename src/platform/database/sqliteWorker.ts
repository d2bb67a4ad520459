// The package does not export these types, so import their file.
import type {
  MessageTypeMap,
  ResultTypeMap,
} from '../../../node_modules/expo-sqlite/web/web.types';
import { DatabaseError } from './DatabaseError';

/**
 * Sends a message to the worker, without a timeout, because a statement may take a long time.
 * Rejects with a `DatabaseError` if the worker reports an error, fails or is terminated. In the
 * last two cases, the statement may have run nevertheless.
 */
export type SendToWorker = <Type extends keyof MessageTypeMap>(
  type: Type,
  data: MessageTypeMap[Type]['data'],
) => Promise<ResultTypeMap[Type]>;

export interface SqliteWorker {
  send: SendToWorker;
  /**
   * Terminates the worker, so that other tabs can open the files. All pending and later calls of
   * `send` reject.
   */
  end: () => void;
}

interface WorkerResponse {
  id: number;
  result?: unknown;
  /** A string or an object. Undefined or null if the message was handled successfully. */
  error?: unknown;
}

interface PendingWorkerRequest {
  resolve: (result: unknown) => void;
  reject: (error: DatabaseError) => void;
}

/** How long to wait for files that are still locked by a page that was closed or reloaded. */
const FILE_LOCK_TIMEOUT_MS = 5000;
const RETRY_DELAY_MS = 100;

type InitializeWorker = (send: SendToWorker) => Promise<void>;

/**
 * Starts a worker. Resolves to `busy` if another page still locks the files, so that the caller can
 * try again. Rejects with any other error.
 */
async function tryToStartWorker(
  initialize: InitializeWorker,
): Promise<{ kind: 'started'; worker: SqliteWorker } | { kind: 'busy'; error: DatabaseError }> {
  const worker = createWorker();
  try {
    await initialize(worker.send);
    return { kind: 'started', worker };
  } catch (error) {
    // End this worker, because a worker that could not lock the database files does not try again.
    // The caller starts a new worker.
    worker.end();
    const isBusy = error instanceof DatabaseError && error.failure === 'busy';
    if (isBusy) return { kind: 'busy', error };
    throw error;
  }
}

/**
 * Starts the SQLite worker of `expo-sqlite`. Do not let the package start the worker: the package
 * never ends it, so its file locks would prevent other tabs from opening the database.
 */
export async function startWorker(initialize: InitializeWorker): Promise<SqliteWorker> {
  const deadline = performance.now() + FILE_LOCK_TIMEOUT_MS;
  for (;;) {
    const result = await tryToStartWorker(initialize);
    if (result.kind === 'started') return result.worker;
    if (performance.now() > deadline) throw result.error;
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  }
}

function createWorker(): SqliteWorker {
  // The package does not export its worker, so load the file itself. The bundler recognises exactly
  // this expression, and replaces the path with the URL of the built script.
  const worker = new Worker(
    new URL('../../../node_modules/expo-sqlite/web/worker', window.location.href),
  );
  const pendingRequests = new Map<number, PendingWorkerRequest>();
  let lastId = 0;
  let hasEnded = false;

  const rejectPending = (error: DatabaseError): void => {
    pendingRequests.forEach(({ reject }) => reject(error));
    pendingRequests.clear();
  };
  worker.onmessage = ({ data: { id, result, error } }: MessageEvent<WorkerResponse>) => {
    const request = pendingRequests.get(id);
    pendingRequests.delete(id);
    if (error) request?.reject(DatabaseError.from(error));
    else request?.resolve(result);
  };
  // This event reports errors outside of a statement, for example if the script of the worker cannot
  // be loaded. Only reject the pending requests, because the worker may still respond to later ones.
  worker.onerror = (event) =>
    rejectPending(DatabaseError.from(event.message || 'The SQLite worker failed'));

  return {
    send: (type, data) =>
      new Promise((resolve, reject) => {
        if (hasEnded) {
          reject(createClosedError());
          return;
        }
        lastId += 1;
        // `pendingRequests` holds requests of all types, so this needs a cast. The worker always
        // responds with the right type.
        pendingRequests.set(lastId, {
          resolve: resolve as PendingWorkerRequest['resolve'],
          reject,
        });
        worker.postMessage({ type, id: lastId, data, isSync: false });
      }),
    end: () => {
      hasEnded = true;
      worker.terminate();
      rejectPending(createClosedError());
    },
  };
}

const createClosedError = () => new DatabaseError('The database is closed', 'closed');
