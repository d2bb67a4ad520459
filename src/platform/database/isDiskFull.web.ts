import { indexedDbStore } from '../durable-storage/indexedDbStore';
import { DatabaseError } from './DatabaseError';

const DISK_TEST_KEY = 'room_for_a_file';

/**
 * Creates a random string of one megabyte. Browsers create at most 64 kB of random data per call.
 */
const createRandomMegabyte = (): string =>
  Array.from({ length: 16 }, () =>
    String.fromCharCode(...crypto.getRandomValues(new Uint16Array(32_768))),
  ).join('');

/**
 * Whether an I/O error was caused by a full disk. In browsers, SQLite does not report this. Stores
 * a megabyte of random data, because a smaller or compressible value could still fit.
 */
export async function isDiskFull(): Promise<boolean> {
  try {
    await indexedDbStore.set(DISK_TEST_KEY, createRandomMegabyte());
    await indexedDbStore.remove(DISK_TEST_KEY);
    return false;
  } catch (error) {
    return DatabaseError.from(error).failure === 'full';
  }
}
