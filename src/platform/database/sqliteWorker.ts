import { DatabaseError } from './DatabaseError';

/**
 * Sends a message to the worker and resolves to the worker's response. Rejects with a
 * `DatabaseError`.
 */
export type SendToWorker = <Result = void>(type: string, data: object) => Promise<Result>;

export interface SqliteWorker {
  send: SendToWorker;
  /**
   * Ends the worker, so that other tabs can open the files. All pending messages reject. Do not
   * call `send` after this, because the worker would not respond.
   */
  end: () => void;
}

interface WorkerResponse {
  id: number;
  result?: unknown;
  /** A text or an object. Undefined or null if the message was handled successfully. */
  error?: unknown;
}

/** How long to wait for files that are still locked by a page that was closed or reloaded. */
const FILE_LOCK_TIMEOUT_MS = 5000;
const RETRY_DELAY_MS = 100;

type InitializeWorker = (send: SendToWorker) => Promise<void>;

/**
 * Starts a worker. If another page still locks the files, resolves to that error, so that the
 * caller can try again. Rejects with any other error.
 */
async function tryToStartWorker(
  initialize: InitializeWorker,
): Promise<{ kind: 'started'; worker: SqliteWorker } | { kind: 'busy'; error: DatabaseError }> {
  const worker = createWorker();
  try {
    await initialize(worker.send);
    return { kind: 'started', worker };
  } catch (error) {
    // Do not use this worker again, because a worker that could not lock the files at its start
    // does not try again.
    worker.end();
    const isBusy = error instanceof DatabaseError && error.failure === 'busy';
    if (isBusy) return { kind: 'busy', error };
    throw error;
  }
}

/**
 * Starts the SQLite worker of `expo-sqlite`. `initialize` sends the first messages. Do not let the
 * package start the worker: it would run until the page is closed, and its locks would prevent
 * other tabs from opening the files.
 */
export async function startWorker(initialize: InitializeWorker): Promise<SqliteWorker> {
  const deadline = Date.now() + FILE_LOCK_TIMEOUT_MS;
  for (;;) {
    const result = await tryToStartWorker(initialize);
    if (result.kind === 'started') return result.worker;
    if (Date.now() > deadline) throw result.error;
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  }
}

function createWorker(): SqliteWorker {
  // The package does not export its worker, so load the file itself. The bundler recognises exactly
  // this expression, and replaces the path by the URL of the built script.
  const worker = new Worker(
    new URL('../../../node_modules/expo-sqlite/web/worker', window.location.href),
  );
  const pendingCallbacks = new Map<number, (response: WorkerResponse) => void>();
  let lastId = 0;

  const rejectPending = (error: unknown): void => {
    pendingCallbacks.forEach((callback, id) => callback({ id, error }));
    pendingCallbacks.clear();
  };
  worker.onmessage = ({ data }: MessageEvent<WorkerResponse>) => {
    pendingCallbacks.get(data.id)?.(data);
    pendingCallbacks.delete(data.id);
  };
  worker.onerror = (event) => rejectPending(event.message || 'The SQLite worker failed');

  return {
    send: (type, data) =>
      new Promise((resolve, reject) => {
        lastId += 1;
        const id = lastId;
        pendingCallbacks.set(id, ({ result, error }) => {
          if (error) reject(DatabaseError.from(error));
          else resolve(result as never);
        });
        worker.postMessage({ type, id, data, isSync: false });
      }),
    end: () => {
      worker.terminate();
      rejectPending(new DatabaseError('The database is closed', 'closed'));
    },
  };
}
