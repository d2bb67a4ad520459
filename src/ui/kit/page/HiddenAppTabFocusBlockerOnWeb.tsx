import type { ReactElement } from 'react';

/**
 * Returns the tab unchanged, because phones remove hidden tabs from the screen. Browsers use
 * `HiddenAppTabFocusBlockerOnWeb.web.tsx` instead of this file, because the keyboard could reach
 * hidden tabs there.
 */
export const HiddenAppTabFocusBlockerOnWeb = ({ children }: { children: ReactElement }) => children;
