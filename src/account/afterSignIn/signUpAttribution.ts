import { logger } from '@/core/diagnostics';
import { adAttributionClient } from '@/platform/attribution';
import { settings } from '@/platform/settings';

/**
 * Reports a new account to the attribution service, which finds the advertising campaign that has
 * led to the sign-up.
 */
export const signUpAttribution = {
  signUp(): void {
    if (!settings.attributionSignUpEvent) return;
    try {
      adAttributionClient.trackEvent(settings.attributionSignUpEvent);
    } catch (error) {
      logger.error('track error', error);
    }
  },
};
