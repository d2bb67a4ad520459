import type { ReactElement } from 'react';

/** Adds nothing on phones, where hidden tabs are removed from the screen. */
export const TabPage = ({ children }: { children: ReactElement }) => children;
