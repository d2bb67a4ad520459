import { Suspense, type ReactNode } from 'react';
import { useIsPainted } from '@/ui/kit/useIsPainted';

/** Keeps what the eye does not wait for from holding up what it does. */
export const AfterPaint = ({ children }: { children: ReactNode }) =>
  useIsPainted() ? <Suspense>{children}</Suspense> : null;
