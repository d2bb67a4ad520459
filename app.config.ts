import fs from 'node:fs';
import path from 'node:path';
import type { ConfigContext, ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  withAndroidManifest,
  withAndroidStyles,
  withDangerousMod,
  withMainActivity,
} from 'expo/config-plugins';

const { env } = process;

/**
 * Over-the-air updates are enabled only if both their server and their signing certificate are set.
 */
const signedUpdates =
  env.EXPO_PUBLIC_UPDATES_URL && env.UPDATES_CERTIFICATE
    ? {
        url: env.EXPO_PUBLIC_UPDATES_URL,
        codeSigningCertificate: env.UPDATES_CERTIFICATE,
        codeSigningMetadata: {
          keyid: env.UPDATES_KEY_ID ?? 'main',
          alg: 'rsa-v1_5-sha256' as const,
        },
      }
    : undefined;

/**
 * A build only installs updates with the same runtime version, because their code needs the same
 * native libraries. Increase it in the first release after Expo or a native library has changed.
 */
const RUNTIME_VERSION = '1.6.0';

/** The app group through which the app and its home-screen widget share their storage. */
const appGroup = env.IOS_APP_GROUP;

/**
 * The web host whose links to roles open the app. The host must serve `apple-app-site-association`
 * and `assetlinks.json`.
 */
const linkDomain = env.LINK_DOMAIN;

type Plugin = NonNullable<ExpoConfig['plugins']>[number];

/**
 * On an iPhone, Google's sign-in page returns to the app with a URL scheme, the reversed client id.
 */
const googleSignIn: Plugin[] = env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID
  ? [
      [
        '@react-native-google-signin/google-signin',
        { iosUrlScheme: env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID.split('.').reverse().join('.') },
      ],
    ]
  : [];

/**
 * Uploads source maps and debug symbols for crash reports with each release build. The upload reads
 * its token from the variable `SENTRY_AUTH_TOKEN`, which is not stored in the build.
 */
const crashReportUpload: Plugin[] =
  env.CRASH_REPORTING_ORGANIZATION && env.CRASH_REPORTING_PROJECT
    ? [
        [
          '@sentry/react-native/expo',
          {
            url: env.CRASH_REPORTING_URL,
            organization: env.CRASH_REPORTING_ORGANIZATION,
            project: env.CRASH_REPORTING_PROJECT,
          },
        ],
      ]
    : [];

/** Whether this build reports to an attribution service which campaign a user came from. */
const isTracking = !!env.EXPO_PUBLIC_ATTRIBUTION_TOKEN;

/**
 * The data that the app collects, with the purposes, as shown in the App Store. All of them are
 * linked to the user's account.
 */
const COLLECTED_DATA = {
  Name: ['AppFunctionality'],
  EmailAddress: ['AppFunctionality'],
  PhoneNumber: ['AppFunctionality'],
  UserID: ['AppFunctionality', 'Analytics'],
  DeviceID: ['AppFunctionality', 'Analytics', ...(isTracking ? ['ThirdPartyAdvertising'] : [])],
  PhotosorVideos: ['AppFunctionality'],
  AudioData: ['AppFunctionality'],
  OtherUserContent: ['AppFunctionality'],
  CustomerSupport: ['AppFunctionality'],
  PurchaseHistory: ['AppFunctionality'],
  ProductInteraction: ['Analytics'],
  CrashData: ['AppFunctionality'],
  PerformanceData: ['AppFunctionality'],
};

const privacyManifests = {
  NSPrivacyTracking: isTracking,
  NSPrivacyTrackingDomains: isTracking ? (env.TRACKING_DOMAINS ?? '').split(',') : [],
  NSPrivacyCollectedDataTypes: Object.entries(COLLECTED_DATA).map(([type, purposes]) => ({
    NSPrivacyCollectedDataType: `NSPrivacyCollectedDataType${type}`,
    NSPrivacyCollectedDataTypeLinked: true,
    NSPrivacyCollectedDataTypeTracking: isTracking && type === 'DeviceID',
    NSPrivacyCollectedDataTypePurposes: purposes.map(
      (purpose) => `NSPrivacyCollectedDataTypePurpose${purpose}`,
    ),
  })),
};

/** Writes the distribution channel to Android's manifest, where the native module reads it. */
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
 * Keeps Android from restarting the activity, which would return the user to the list of chats,
 * when the text size or weight changes, or when a Bluetooth keyboard connects or disconnects.
 * Android treats the arrow keys of a keyboard as a change of the configuration `navigation`.
 */
const withoutActivityRestarts = (config: ExpoConfig): ExpoConfig =>
  withAndroidManifest(config, (manifest) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    activity['android:configChanges'] += '|fontScale|fontWeightAdjustment|navigation';
    return manifest;
  });

/**
 * When the splash screen disappears, Android resets the colour of the icons in its bars to the
 * theme's default. Without these attributes, the icons would be white on white in light mode.
 */
const withThemedBarIcons = (config: ExpoConfig): ExpoConfig =>
  withAndroidStyles(config, (styles) => {
    for (const bar of ['StatusBar', 'NavigationBar']) {
      AndroidConfig.Styles.assignStylesValue(styles.modResults, {
        add: true,
        parent: AndroidConfig.Styles.getAppThemeGroup(),
        name: `android:windowLight${bar}`,
        value: '?attr/isLightTheme',
      });
    }
    return styles;
  });

/** Adds code to the end of the class `MainActivity`, unless the class already contains it. */
const addToMainActivity = (contents: string, code: string): string =>
  contents.includes(code.replace(/\}\s*$/, '')) ? contents : contents.replace(/\}\s*$/, code);

const LATE_PHOTO_CODE = `
  override fun onActivityResult(requestCode: Int, resultCode: Int, data: android.content.Intent?) {
    super.onActivityResult(requestCode, resultCode, data)
    if (reactHost?.currentReactContext == null) intent.putExtra("app.ombrin.latePhoto", data?.data)
  }
}
`;

/**
 * Android may end the app while the user chooses a photo. After the restart, the result arrives
 * before any JavaScript runs, so store the photo in the intent, where `modules/late-photo` reads
 * it.
 */
const withLatePhoto = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, ({ modResults, ...activity }) => ({
    ...activity,
    modResults: {
      ...modResults,
      contents: addToMainActivity(modResults.contents, LATE_PHOTO_CODE),
    },
  }));

const NORMAL_FONT_WEIGHT_CODE = `
  override fun getResources(): android.content.res.Resources =
    super.getResources().also {
      if (android.os.Build.VERSION.SDK_INT >= 31) it.configuration.fontWeightAdjustment = 0
    }
}
`;

/**
 * Disables Android's setting for bold text. React Native ignores the setting when it measures
 * texts, so their ends would be cut off. Unnecessary as of React Native 0.87.
 */
const withoutBoldText = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, ({ modResults, ...activity }) => ({
    ...activity,
    modResults: {
      ...modResults,
      contents: addToMainActivity(modResults.contents, NORMAL_FONT_WEIGHT_CODE),
    },
  }));

const BACKUP_EXCLUSIONS = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `<exclude domain="${domain}" path="."/>`)
  .join('');

/**
 * Excludes the app's files from backups and from the transfer to a new phone, which would otherwise
 * get the same tokens and device id. Newer versions of Android need these rules in addition to
 * `allowBackup`. The chats are restored from the server.
 */
const withoutBackups = (config: ExpoConfig): ExpoConfig =>
  withDangerousMod(
    withAndroidManifest(config, (manifest) => {
      const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
      Object.assign(application.$, { 'android:dataExtractionRules': '@xml/data_extraction_rules' });
      return manifest;
    }),
    [
      'android',
      (mod) => {
        const folder = path.join(mod.modRequest.platformProjectRoot, 'app/src/main/res/xml');
        fs.mkdirSync(folder, { recursive: true });
        fs.writeFileSync(
          path.join(folder, 'data_extraction_rules.xml'),
          `<data-extraction-rules><cloud-backup>${BACKUP_EXCLUSIONS}</cloud-backup><device-transfer>${BACKUP_EXCLUSIONS}</device-transfer></data-extraction-rules>\n`,
        );
        return mod;
      },
    ],
  );

/**
 * Adds the settings of a deployment to `app.json`. `extra` can be read by the app at runtime. It
 * contains `areUpdatesSigned` because the certificate is not part of the built configuration.
 */
export default ({ config }: ConfigContext): ExpoConfig => {
  const { name = '', slug = '', extra } = config;
  const channel = String(env.EXPO_PUBLIC_DISTRIBUTION_CHANNEL ?? extra?.distributionChannel);
  const ios: NonNullable<ExpoConfig['ios']> = {
    ...config.ios,
    bundleIdentifier: env.IOS_BUNDLE_ID ?? config.ios?.bundleIdentifier,
    privacyManifests,
  };
  const infoPlist = { ...config.ios?.infoPlist, OmbrinDistributionChannel: channel };
  const android: NonNullable<ExpoConfig['android']> = {
    ...config.android,
    package: env.ANDROID_PACKAGE ?? config.android?.package,
  };
  if (appGroup) {
    Object.assign(infoPlist, { OmbrinAppGroup: appGroup });
    ios.entitlements = { 'com.apple.security.application-groups': [appGroup] };
  }
  if (linkDomain) {
    ios.associatedDomains = [`applinks:${linkDomain}`];
    android.intentFilters = [
      {
        action: 'VIEW',
        autoVerify: true,
        data: [{ scheme: 'https', host: linkDomain, pathPrefix: '/discover-role/' }],
        category: ['BROWSABLE', 'DEFAULT'],
      },
    ];
  }
  const expoConfig: ExpoConfig = {
    ...config,
    name,
    slug,
    runtimeVersion: RUNTIME_VERSION,
    ios: { ...ios, infoPlist },
    android,
    plugins: [...(config.plugins ?? []), ...googleSignIn, ...crashReportUpload],
    updates: { ...config.updates, ...signedUpdates },
    extra: {
      ...extra,
      areUpdatesSigned: signedUpdates !== undefined,
      distributionChannel: channel,
    },
  };
  return withoutBackups(
    withoutBoldText(
      withLatePhoto(
        withThemedBarIcons(withoutActivityRestarts(withChannelInManifest(expoConfig, channel))),
      ),
    ),
  );
};
