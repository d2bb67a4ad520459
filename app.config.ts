import type { ConfigContext, ExpoConfig } from 'expo/config';

const { env } = process;

/** Updates are taken only where a deployment names their server and the key that signs them. */
const signedUpdates = env.EXPO_PUBLIC_UPDATES_URL &&
  env.UPDATES_CERTIFICATE && {
    url: env.EXPO_PUBLIC_UPDATES_URL,
    codeSigningCertificate: env.UPDATES_CERTIFICATE,
    codeSigningMetadata: { keyid: env.UPDATES_KEY_ID ?? 'main', alg: 'rsa-v1_5-sha256' as const },
  };

/** What a deployment adds to `app.json`. */
export default ({ config }: ConfigContext): ExpoConfig => ({
  ...config,
  name: config.name!,
  slug: config.slug!,
  ios: { ...config.ios, bundleIdentifier: env.IOS_BUNDLE_ID ?? config.ios?.bundleIdentifier },
  android: { ...config.android, package: env.ANDROID_PACKAGE ?? config.android?.package },
  updates: { ...config.updates, ...signedUpdates },
});
