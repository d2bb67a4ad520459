import type { CallService } from './types';

export type { CallNotice } from './types';

/** Browsers do not need a service: calls continue in hidden tabs. */
export const callService: CallService = {
  isThere: () => false,
  askToNotify: async () => undefined,
  start: async () => undefined,
  stop: async () => undefined,
};
