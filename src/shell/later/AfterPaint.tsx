import { Suspense, type ReactNode } from 'react';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';

/** Renders its children only after the first paint, so that they do not delay it. */
export const AfterPaint = ({ children }: { children: ReactNode }) =>
  useIsFirstFramePainted() ? <Suspense>{children}</Suspense> : null;
