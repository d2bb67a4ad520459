import type { CallService } from './types';

export type { CallNotification } from './types';

/** Browsers do not need a service: calls continue in hidden tabs. */
export const callService: CallService = {
  isAvailable: () => false,
  requestNotificationPermission: async () => undefined,
  start: async () => undefined,
  stop: async () => undefined,
};
