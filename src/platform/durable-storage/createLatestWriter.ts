import type { DurableStore } from './types';

/**
 * Creates a function that writes the value of a key, or removes it if the value is null. Values are
 * written one after another. If several are waiting, only the last one is written. The function
 * resolves when nothing is left to write, and never rejects.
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
