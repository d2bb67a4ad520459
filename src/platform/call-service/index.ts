import type { CallService } from './types';

export type { CallNotice } from './types';

/** In a browser a call goes on in a hidden tab by itself. */
export const callService: CallService = {
  isThere: () => false,
  askToNotify: async () => undefined,
  start: async () => undefined,
  stop: async () => undefined,
};
