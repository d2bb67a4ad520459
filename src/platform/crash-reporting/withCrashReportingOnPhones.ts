import type { ComponentType } from 'react';

/** In browsers, crash reporting does not need to wrap the root component. */
export const withCrashReportingOnPhones = (Root: ComponentType, _dsn: string): ComponentType =>
  Root;
