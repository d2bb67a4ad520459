import type { ReactNode } from 'react';

/** What a phone's touches and keyboard need around all screens and what shows above them; a browser needs nothing. */
export const PhoneRoots = ({ children }: { children: ReactNode }) => children;
