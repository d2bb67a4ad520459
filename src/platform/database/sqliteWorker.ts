import { DatabaseError } from './DatabaseError';

export type Send = <Result = void>(type: string, data: object) => Promise<Result>;

export interface SqliteWorker {
  send: Send;
  /** Ends the worker, which frees the files for other tabs. */
  end: () => void;
}

interface Answer {
  id: number;
  result?: unknown;
  error?: unknown;
}

/** A page that was just left or reloaded may hold the files a little longer. */
const PATIENCE = 5000;
const PAUSE = 100;

/**
 * Starts the SQLite worker of expo-sqlite and lets `begin` ask it for the first thing. The package's
 * own way to it keeps one worker for as long as the page lives, and with it the files, which no
 * other tab could then take over.
 */
export async function startWorker(begin: (send: Send) => Promise<void>): Promise<SqliteWorker> {
  const deadline = Date.now() + PATIENCE;
  for (;;) {
    const worker = createWorker();
    try {
      await begin(worker.send);
      return worker;
    } catch (error) {
      // One that could not get the files when it started does not try again.
      worker.end();
      const isBusy = error instanceof DatabaseError && error.failure === 'busy';
      if (!isBusy || Date.now() > deadline) throw error;
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
  }
}

function createWorker(): SqliteWorker {
  // The package does not offer its worker by name.
  const worker = new Worker(
    new URL('../../../node_modules/expo-sqlite/web/worker', window.location.href),
  );
  const waiting = new Map<number, (answer: Answer) => void>();
  let lastId = 0;

  const fail = (error: unknown): void => {
    waiting.forEach((settle, id) => settle({ id, error }));
    waiting.clear();
  };
  worker.onmessage = ({ data }: MessageEvent<Answer>) => {
    waiting.get(data.id)?.(data);
    waiting.delete(data.id);
  };
  worker.onerror = (event) => fail(event.message || 'The SQLite worker failed');

  return {
    send: (type, data) =>
      new Promise((resolve, reject) => {
        const id = ++lastId;
        waiting.set(id, ({ result, error }) =>
          error ? reject(DatabaseError.from(error)) : resolve(result as never),
        );
        worker.postMessage({ type, id, data, isSync: false });
      }),
    end: () => {
      worker.terminate();
      fail(new DatabaseError('The database is closed', 'closed'));
    },
  };
}
