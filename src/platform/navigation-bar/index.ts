/** Does nothing, because only Android has a navigation bar. */
export function setNavigationBarButtonColor(_color: 'light' | 'dark'): void {}
