import { requireOptionalNativeModule } from 'expo';
import app from '../../../app.json';
import { settings } from '../settings';

const native = requireOptionalNativeModule<{ channel?: string }>('OmbrinDistributionChannel');

/**
 * The channel that this build is made for: the native part knows it, else the settings or the
 * app's own record. A build that names none does not start.
 */
export const declaredChannel: string = native
  ? (native.channel ?? '')
  : settings.distributionChannel || app.expo.extra.distributionChannel;
