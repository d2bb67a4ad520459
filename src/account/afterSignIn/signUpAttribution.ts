import { logger } from '@/core/diagnostics';
import { attributionClient } from '@/platform/attribution';
import { settings } from '@/platform/settings';

/** Tells which campaign led to a new account. */
export const signUpAttribution = {
  signUp(): void {
    if (!settings.attributionSignUpEvent) return;
    try {
      attributionClient.trackEvent(settings.attributionSignUpEvent);
    } catch (error) {
      logger.error('track error', error);
    }
  },
};
