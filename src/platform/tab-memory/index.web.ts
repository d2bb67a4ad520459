/** What a browser's tab remembers over a reload, and no longer than it is open. */
export const tabMemory = {
  get: (key: string): string | null => sessionStorage.getItem(key),
  set(key: string, value: string | null): void {
    if (value === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, value);
  },
};
