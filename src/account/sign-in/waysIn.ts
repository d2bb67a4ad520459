import { isIos } from '@/core/app';
import { channelFeatures } from '@/core/remote-config';
import { googleService } from '../auth/googleService';
import { getTascalRebindMigrationState } from '../rebind/rebindState';

const canAskGoogle = channelFeatures.googleLogin && googleService.isAvailable;

/** The overseas channel does without, unless nobody could sign in there then. */
export const hasEmailLogin = channelFeatures.emailLogin || !canAskGoogle;

export const hasAppleLogin = isIos && !channelFeatures.emailLogin;

/** Not for who is to be joined with an account of the sibling app, which knows no Google. */
export const hasGoogleLogin = (): boolean => canAskGoogle && !getTascalRebindMigrationState();
