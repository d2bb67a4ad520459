import type { VoiceCallForegroundService } from './types';

export type { VoiceCallForegroundServiceOptions } from './types';

/** Browsers do not need a service: calls continue in hidden tabs. */
export const voiceCallForegroundService: VoiceCallForegroundService = {
  isAvailable: () => false,
  requestNotificationPermission: async () => undefined,
  start: async () => undefined,
  stop: async () => undefined,
};
