import { isIos } from '@/core/app';
import { channelFeatures } from '@/core/remote-config';
import { googleSignIn } from '../auth/googleSignIn';
import { getTascalRebindMigrationState } from '../rebind/rebindState';

const isGoogleAvailable = channelFeatures.googleLogin && googleSignIn.isAvailable;

/**
 * Whether to offer e-mail sign-in. Builds for mainland China always offer it. Builds for other
 * countries offer it only if Google sign-in is not available.
 */
export const isEmailSignInOffered = (): boolean => channelFeatures.emailLogin || !isGoogleAvailable;

export const isAppleSignInOffered = (): boolean => isIos && !channelFeatures.emailLogin;

/**
 * Whether to offer Google sign-in. False if the next sign-in also links this account to the sibling
 * app (Tascal), which does not support Google.
 */
export const isGoogleSignInOffered = (): boolean =>
  isGoogleAvailable && !getTascalRebindMigrationState();
