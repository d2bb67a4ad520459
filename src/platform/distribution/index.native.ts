import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';

const native = requireOptionalNativeModule<{ channel?: string }>('OmbrinDistributionChannel');

/** Outside of a build, as in the tests, there is no configuration that could name a channel. */
const built = Constants.expoConfig?.extra ?? { distributionChannel: 'overseas' };

/**
 * The channel that this build is made for: the native part knows it. Only where that part is
 * missing does the built configuration count. A build that names none does not start.
 */
export const declaredChannel: string = native
  ? (native.channel ?? '')
  : String(built.distributionChannel);
