/** Stores nothing on phones, which have no tabs. */
export const browserTabStorage = {
  get: (_key: string): string | null => null,
  set: (_key: string, _value: string | null): void => undefined,
};
