/** Only Android has a navigation bar. */
export function setNavigationBarSigns(_color: 'light' | 'dark'): void {}
