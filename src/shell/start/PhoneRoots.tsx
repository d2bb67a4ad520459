import type { ReactNode } from 'react';

/** Browsers need no providers for gestures and the keyboard. */
export const PhoneRoots = ({ children }: { children: ReactNode }) => children;
