import type * as Sentry from '@sentry/react-native';
import type { ComponentType } from 'react';

/**
 * Wraps the root component, so that crash reports contain the user's touches and the start-up time.
 * Without a `dsn` (the URL for reports), returns the component unchanged.
 */
export function withCrashReportingOnPhones(Root: ComponentType, dsn: string): ComponentType {
  if (!dsn) return Root;
  // eslint-disable-next-line @typescript-eslint/no-require-imports -- an import would always load the library
  const { wrap } = require('@sentry/react-native') as typeof Sentry;
  return wrap(Root);
}
