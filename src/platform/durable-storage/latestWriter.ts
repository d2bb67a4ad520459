import type { DurableStore } from './types';

/**
 * Writes the values of a key one after another, and leaves out those that are overtaken while they
 * wait.
 */
export function latestWriter(
  store: DurableStore,
  key: string,
  onFailure: (error: unknown) => void,
) {
  let next: { value: string | null } | undefined;
  let isWriting = false;

  return async (value: string | null): Promise<void> => {
    next = { value };
    if (isWriting) return;
    isWriting = true;
    while (next) {
      const { value: newest } = next as { value: string | null };
      next = undefined;
      await (newest === null ? store.remove(key) : store.set(key, newest)).catch(onFailure);
    }
    isWriting = false;
  };
}
