/** Stores values for this browser tab. They survive a reload, but not the closing of the tab. */
export const tabMemory = {
  get: (key: string): string | null => sessionStorage.getItem(key),
  set(key: string, value: string | null): void {
    if (value === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, value);
  },
};
