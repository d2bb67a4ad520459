import type { DurableStore } from './types';

/**
 * Writes the values of a key one after another, and leaves out those that are overtaken while they
 * wait. Resolves when nothing waits any more.
 */
export function latestWriter(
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
      await (value === null ? store.remove(key) : store.set(key, value)).catch(onFailure);
    }
    writing = undefined;
  }

  return (value: string | null): Promise<void> => {
    next = { value };
    return (writing ??= writeAll());
  };
}
