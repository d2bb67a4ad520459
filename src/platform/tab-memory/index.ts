/** A phone has no tabs that reload. */
export const tabMemory = {
  get: (_key: string): string | null => null,
  set: (_key: string, _value: string | null): void => undefined,
};
