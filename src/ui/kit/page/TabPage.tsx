import type { ReactElement } from 'react';

/** Phones take a hidden tab from the screen, and know no landmarks. */
export const TabPage = ({ children }: { children: ReactElement }) => children;
