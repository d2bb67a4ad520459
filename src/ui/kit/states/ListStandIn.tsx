import type { ReactNode } from 'react';
import { EmptyState } from '../shared/EmptyState';
import { ErrorState } from './ErrorState';
import { LoadingState } from './LoadingState';

export interface ListStandInProps {
  isLoading?: boolean;
  isError?: boolean;
  isOffline?: boolean;
  onRetry: () => void;
  /** For a list that has loaded and holds nothing. */
  empty?: ReactNode;
}

/** What stands in the place of a list without rows: it loads, it failed, or there are none. */
export function ListStandIn({ isLoading, isError, isOffline, onRetry, empty }: ListStandInProps) {
  if (isError || isOffline) return <ErrorState isOffline={isOffline} onRetry={onRetry} />;
  if (isLoading) return <LoadingState />;
  return empty ?? <EmptyState />;
}
