import type { ConfigContext, ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest, withAndroidStyles } from 'expo/config-plugins';

const { env } = process;

/** Updates are taken only where a deployment names their server and the key that signs them. */
const signedUpdates = env.EXPO_PUBLIC_UPDATES_URL &&
  env.UPDATES_CERTIFICATE && {
    url: env.EXPO_PUBLIC_UPDATES_URL,
    codeSigningCertificate: env.UPDATES_CERTIFICATE,
    codeSigningMetadata: { keyid: env.UPDATES_KEY_ID ?? 'main', alg: 'rsa-v1_5-sha256' as const },
  };

/** The app group through which the app and its home-screen widget share their storage. */
const appGroup = env.IOS_APP_GROUP;

/** The bars of the system stand on the app's own colours, with no veil below them. */
const withClearNavigationBar = (config: ExpoConfig): ExpoConfig =>
  withAndroidStyles(config, (styles) => {
    styles.modResults = AndroidConfig.Styles.assignStylesValue(styles.modResults, {
      add: true,
      parent: AndroidConfig.Styles.getAppThemeGroup(),
      name: 'android:enforceNavigationBarContrast',
      value: 'false',
      targetApi: '29',
    });
    return styles;
  });

/** Where the native module finds the channel. */
const withChannelInManifest = (config: ExpoConfig, channel: string): ExpoConfig =>
  withAndroidManifest(config, (manifest) => {
    AndroidConfig.Manifest.addMetaDataItemToMainApplication(
      AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults),
      'app.ombrin.distributionChannel',
      channel,
    );
    return manifest;
  });

/**
 * What a deployment adds to `app.json`. The app reads it back from its built configuration, which
 * leaves the certificate itself out.
 */
export default ({ config }: ConfigContext): ExpoConfig => {
  const { name = '', slug = '', ios, android, extra } = config;
  const channel = String(env.EXPO_PUBLIC_DISTRIBUTION_CHANNEL ?? extra?.distributionChannel);
  const built: ExpoConfig = {
    ...config,
    name,
    slug,
    ios: {
      ...ios,
      bundleIdentifier: env.IOS_BUNDLE_ID ?? ios?.bundleIdentifier,
      infoPlist: {
        ...ios?.infoPlist,
        OmbrinDistributionChannel: channel,
        ...(appGroup && { OmbrinAppGroup: appGroup }),
      },
      ...(appGroup && { entitlements: { 'com.apple.security.application-groups': [appGroup] } }),
    },
    android: { ...android, package: env.ANDROID_PACKAGE ?? android?.package },
    updates: { ...config.updates, ...signedUpdates },
    extra: { ...extra, areUpdatesSigned: !!signedUpdates, distributionChannel: channel },
  };
  return withClearNavigationBar(withChannelInManifest(built, channel));
};
