import type { DurableStore } from './types';

/**
 * Returns a function that writes a value. If several values are waiting, only the newest value is
 * written. The returned function never rejects, and resolves to whether the newest value was
 * written.
 */
export function createLatestValueWriter(
  store: DurableStore,
  key: string,
  onFailure: (error: unknown) => void,
) {
  let next: { value: string | null } | undefined;
  let writing: Promise<boolean> | undefined;

  async function writeAll(): Promise<boolean> {
    let isWritten = true;
    while (next) {
      const { value } = next;
      next = undefined;
      try {
        if (value === null) await store.remove(key);
        else await store.set(key, value);
        isWritten = true;
      } catch (error) {
        isWritten = false;
        onFailure(error);
      }
    }
    writing = undefined;
    return isWritten;
  }

  return (value: string | null): Promise<boolean> => {
    next = { value };
    writing ??= writeAll();
    return writing;
  };
}
