import { isIos } from '@/core/app';
import { channelFeatures } from '@/core/remote-config';
import { googleService } from '../auth/googleService';
import { getTascalRebindMigrationState } from '../rebind/rebindState';

const isGoogleAvailable = channelFeatures.googleLogin && googleService.isAvailable;

/** Overseas builds only offer sign-in by e-mail if Google is not available. */
export const hasEmailLogin = channelFeatures.emailLogin || !isGoogleAvailable;

export const hasAppleLogin = isIos && !channelFeatures.emailLogin;

/**
 * Whether to offer Google. Accounts that are waiting to be joined with the sibling app cannot use
 * Google, because that app does not support it.
 */
export const hasGoogleLogin = (): boolean => isGoogleAvailable && !getTascalRebindMigrationState();
