import type { ReactNode } from 'react';

/** Browsers need no providers for gestures and the keyboard. */
export const GestureAndKeyboardProviders = ({ children }: { children: ReactNode }) => children;
