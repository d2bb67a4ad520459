import { Suspense, type ReactNode } from 'react';
import { useIsPainted } from '@/ui/kit/useIsPainted';

/** Renders its children only after the first paint, so that they do not delay it. */
export const AfterPaint = ({ children }: { children: ReactNode }) =>
  useIsPainted() ? <Suspense>{children}</Suspense> : null;
