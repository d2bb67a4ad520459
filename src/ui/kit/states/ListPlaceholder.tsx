import type { ReactNode } from 'react';
import { EmptyState } from '../shared/EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';

export interface ListPlaceholderProps {
  isLoading?: boolean;
  isError?: boolean;
  onRetry: () => void;
  /** Replaces the default `EmptyState`, which is shown if the list has no items. */
  empty?: ReactNode;
}

/** Shown instead of a list that has no rows: a loading indicator, an error, or an empty state. */
export function ListPlaceholder({ isLoading, isError, onRetry, empty }: ListPlaceholderProps) {
  if (isError) return <ErrorState onRetry={onRetry} />;
  if (isLoading) return <LoadingState />;
  return empty ?? <EmptyState />;
}
