import type { ReactNode } from 'react';
import { EmptyState } from '../shared/EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';

export interface ListStandInProps {
  isLoading?: boolean;
  isError?: boolean;
  onRetry: () => void;
  /** For a list that has loaded and holds nothing. */
  empty?: ReactNode;
}

/** What stands in the place of a list without rows: it loads, it failed, or there are none. */
export function ListStandIn({ isLoading, isError, onRetry, empty }: ListStandInProps) {
  if (isError) return <ErrorState onRetry={onRetry} />;
  if (isLoading) return <LoadingState />;
  return empty ?? <EmptyState />;
}
