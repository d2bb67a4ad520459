/** Stores nothing on phones, which have no tabs. */
export const tabMemory = {
  get: (_key: string): string | null => null,
  set: (_key: string, _value: string | null): void => undefined,
};
