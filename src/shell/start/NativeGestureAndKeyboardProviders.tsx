import type { ReactNode } from 'react';

/** Browsers need no providers for gestures and the keyboard. */
export const NativeGestureAndKeyboardProviders = ({ children }: { children: ReactNode }) =>
  children;
