import type { ReactElement } from 'react';

/**
 * On phones, returns the tab unchanged, because the system removes hidden tabs from the screen.
 * Browsers use `HiddenTabFocusBlockerInBrowsers.web.tsx` instead.
 */
export const HiddenAppTabFocusBlockerOnWeb = ({ children }: { children: ReactElement }) => children;
