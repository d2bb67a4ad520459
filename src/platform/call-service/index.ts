import type { CallForegroundService } from './types';

export type { CallForegroundServiceOptions } from './types';

/** Browsers do not need a service: calls continue in hidden tabs. */
export const callForegroundService: CallForegroundService = {
  isAvailable: () => false,
  requestNotificationPermission: async () => undefined,
  start: async () => undefined,
  stop: async () => undefined,
};
