import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';

const nativeDistribution = requireOptionalNativeModule<{ channel?: string }>(
  'OmbrinDistributionChannel',
);

/**
 * The app's configuration. Unit tests have none, so they use the distribution channel "overseas".
 */
const expoConfigExtra = Constants.expoConfig?.extra ?? { distributionChannel: 'overseas' };

/**
 * The distribution channel of this build, from the native module. Builds without this module use
 * the app configuration. If the channel is empty, the app refuses to start.
 */
export const appDistributionChannel: string = nativeDistribution
  ? (nativeDistribution.channel ?? '')
  : String(expoConfigExtra.distributionChannel);
