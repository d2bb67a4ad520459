import { indexedStore } from '../durable-storage/indexedStore';
import { DatabaseError } from './DatabaseError';

const PROBE = 'room_for_a_file';

/** Sixteen times 64 kB, which is as much as a browser draws at once. */
const drawMegabyte = (): string =>
  Array.from({ length: 16 }, () =>
    String.fromCharCode(...crypto.getRandomValues(new Uint16Array(32_768))),
  ).join('');

/**
 * A browser's file tells SQLite only that it failed, so the other store is asked whether that was why.
 * A file gets its room by the megabyte, and nothing where there is less. What is asked for has to be
 * as large then, and without a pattern, since that store makes texts smaller.
 */
export async function isOutOfRoom(): Promise<boolean> {
  try {
    await indexedStore.set(PROBE, drawMegabyte());
    await indexedStore.remove(PROBE);
    return false;
  } catch (refusal) {
    return DatabaseError.from(refusal).failure === 'full';
  }
}
