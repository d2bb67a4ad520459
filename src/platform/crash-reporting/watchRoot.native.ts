import type * as Sentry from '@sentry/react-native';
import type { ComponentType } from 'react';

/**
 * Lets crash reporting see what is pressed and how long the start takes. Without an address for its
 * reports the library stays unloaded.
 */
export function watchRoot(Root: ComponentType, dsn: string): ComponentType {
  if (!dsn) return Root;
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- an import would always load it
  const { wrap } = require('@sentry/react-native') as typeof Sentry;
  return wrap(Root);
}
