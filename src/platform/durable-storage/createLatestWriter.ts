import type { DurableStore } from './types';

/**
 * Returns a function that writes the value of a key, or removes the key if the value is null. Only
 * one write runs at a time. If several values are waiting, only the newest one is written. The
 * function resolves when nothing is left to write. It never rejects; errors are passed to
 * `onFailure`.
 */
export function createLatestWriter(
  store: DurableStore,
  key: string,
  onFailure: (error: unknown) => void,
) {
  let next: { value: string | null } | undefined;
  let writing: Promise<void> | undefined;

  async function writeAll(): Promise<void> {
    while (next) {
      const { value } = next;
      next = undefined;
      try {
        if (value === null) await store.remove(key);
        else await store.set(key, value);
      } catch (error) {
        onFailure(error);
      }
    }
    writing = undefined;
  }

  return (value: string | null): Promise<void> => {
    next = { value };
    writing ??= writeAll();
    return writing;
  };
}
