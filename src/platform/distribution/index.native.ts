import { requireOptionalNativeModule } from 'expo';
import Constants from 'expo-constants';

const native = requireOptionalNativeModule<{ channel?: string }>('OmbrinDistributionChannel');

/** In unit tests, there is no app configuration. */
const buildConfig = Constants.expoConfig?.extra ?? { distributionChannel: 'overseas' };

/**
 * The distribution channel that this build is for. It comes from the native module, or from the app
 * configuration if the module is missing. The app refuses to start if the module returns no channel.
 */
export const buildChannel: string = native
  ? (native.channel ?? '')
  : String(buildConfig.distributionChannel);
