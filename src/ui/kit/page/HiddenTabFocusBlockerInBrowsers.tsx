import type { ReactElement } from 'react';

/**
 * Adds nothing on phones, which remove hidden tabs from the screen. `TabPage.web.tsx` is the
 * version for browsers.
 */
export const HiddenTabFocusBlockerInBrowsers = ({ children }: { children: ReactElement }) =>
  children;
