import type { ReactNode } from 'react';
import { EmptyState } from '../shared/EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';

export interface ListStandInProps {
  isLoading?: boolean;
  isError?: boolean;
  onRetry: () => void;
  /** Shown if the list has loaded but has no items. */
  empty?: ReactNode;
}

/** Shown instead of a list that has no rows: a loading indicator, an error, or an empty state. */
export function ListStandIn({ isLoading, isError, onRetry, empty }: ListStandInProps) {
  if (isError) return <ErrorState onRetry={onRetry} />;
  if (isLoading) return <LoadingState />;
  return empty ?? <EmptyState />;
}
