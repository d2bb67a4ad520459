/** Only Android has a bar with Back and Home, whose signs have a colour of their own. */
export function setNavigationBarSigns(_color: 'light' | 'dark'): void {}
