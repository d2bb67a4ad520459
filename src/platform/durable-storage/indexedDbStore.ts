import { openIndexedDb, runTransaction } from './indexedDb';
import type { DurableStore } from './types';

const DATABASE_NAME = 'ombrin';
const OBJECT_STORE = 'texts';

/** Runs a request in a separate transaction. A write resolves when the data is on the disk. */
async function runRequest<Result>(
  mode: IDBTransactionMode,
  startRequest: (texts: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await openIndexedDb(DATABASE_NAME, OBJECT_STORE);
  try {
    const options = { objectStore: OBJECT_STORE, mode, durability: 'strict' } as const;
    const [result] = await runTransaction(database, options, (texts) => [startRequest(texts)]);
    return result;
  } finally {
    database.close();
  }
}

/** A durable store in IndexedDB, which has much more space than the key-value store. */
export const indexedDbStore: DurableStore = {
  async get(key) {
    const text = await runRequest<string | undefined>('readonly', (texts) => texts.get(key));
    return text ?? null;
  },
  async set(key, value) {
    await runRequest('readwrite', (texts) => texts.put(value, key));
  },
  remove: (key) => runRequest('readwrite', (texts) => texts.delete(key)),
};
