import { requireOptionalNativeModule } from 'expo';
import { settings } from '../settings';

const native = requireOptionalNativeModule<{ channel?: string }>('OmbrinDistributionChannel');

/** The channel that this build is made for: the native part knows it, else the settings. */
export const declaredChannel: string = native
  ? (native.channel ?? '')
  : settings.distributionChannel || 'overseas';
