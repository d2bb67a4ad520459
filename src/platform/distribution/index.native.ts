import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';

const nativeDistribution = requireOptionalNativeModule<{ channel?: string }>(
  'OmbrinDistributionChannel',
);

/** The settings of the app configuration, which does not exist in unit tests. */
const buildConfig = Constants.expoConfig?.extra ?? { distributionChannel: 'overseas' };

/**
 * The distribution channel of this build. It comes from the native module or, if the module is
 * missing, from the app configuration. If the module returns no channel, the app refuses to start.
 */
export const buildChannel: string = nativeDistribution
  ? (nativeDistribution.channel ?? '')
  : String(buildConfig.distributionChannel);
