import type { ReactElement } from 'react';

/** Only browsers need this wrapper. On phones, hidden tabs are removed from the screen. */
export const TabPage = ({ children }: { children: ReactElement }) => children;
