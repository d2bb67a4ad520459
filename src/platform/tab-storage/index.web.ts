/** Stores values until this browser tab is closed. The values survive a reload. */
export const browserTabStorage = {
  get: (key: string): string | null => sessionStorage.getItem(key),
  set(key: string, value: string | null): void {
    if (value === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, value);
  },
};
