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

/** Updates are taken only where a deployment names their server and the key that signs them. */
const signedUpdates = env.EXPO_PUBLIC_UPDATES_URL &&
  env.UPDATES_CERTIFICATE && {
    url: env.EXPO_PUBLIC_UPDATES_URL,
    codeSigningCertificate: env.UPDATES_CERTIFICATE,
    codeSigningMetadata: { keyid: env.UPDATES_KEY_ID ?? 'main', alg: 'rsa-v1_5-sha256' as const },
  };

/**
 * Which updates a build takes. Their code expects the native libraries that it was made with, so this
 * changes with the first release after Expo or one of those libraries has.
 */
const RUNTIME_VERSION = '1.6.0';

/** The app group through which the app and its home-screen widget share their storage. */
const appGroup = env.IOS_APP_GROUP;

/** The web host whose links to roles open the app. It has to confirm that in files of its own. */
const linkDomain = env.LINK_DOMAIN;

type Plugin = NonNullable<ExpoConfig['plugins']>[number];

/** An iPhone returns from Google's page by an address that the client id makes. */
const googleSignIn: Plugin[] = env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID
  ? [
      [
        '@react-native-google-signin/google-signin',
        { iosUrlScheme: env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID.split('.').reverse().join('.') },
      ],
    ]
  : [];

/**
 * Sends what makes crash reports readable to their server, with each release build. The token for
 * that is `SENTRY_AUTH_TOKEN` while it builds, and is written nowhere.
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

/** Whether this build tells an attribution service which campaign brought a user. */
const isTracking = !!env.EXPO_PUBLIC_ATTRIBUTION_TOKEN;

/** What the App Store tells users that the app collects, and what for; all of it with their account. */
const COLLECTED = {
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
  NSPrivacyCollectedDataTypes: Object.entries(COLLECTED).map(([type, purposes]) => ({
    NSPrivacyCollectedDataType: `NSPrivacyCollectedDataType${type}`,
    NSPrivacyCollectedDataTypeLinked: true,
    NSPrivacyCollectedDataTypeTracking: isTracking && type === 'DeviceID',
    NSPrivacyCollectedDataTypePurposes: purposes.map(
      (purpose) => `NSPrivacyCollectedDataTypePurpose${purpose}`,
    ),
  })),
};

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
 * Without these a user who chooses larger or bolder letters comes back to the list of chats, and so does
 * one whose keyboard without a cable comes or goes: Android takes its arrows for a way to navigate.
 */
const withChangesThatPass = (config: ExpoConfig): ExpoConfig =>
  withAndroidManifest(config, (manifest) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    activity['android:configChanges'] += '|fontScale|fontWeightAdjustment|navigation';
    return manifest;
  });

/**
 * As the start picture goes, Android colours the signs in its bars by the theme, whatever the app has
 * said before: without these they would be white on white.
 */
const withSignsOfTheTheme = (config: ExpoConfig): ExpoConfig =>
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

/** Adds to the end of a class, once. */
const addToActivity = (contents: string, code: string): string =>
  contents.includes(code.replace(/\}\s*$/, '')) ? contents : contents.replace(/\}\s*$/, code);

const LATE_PHOTO = `
  override fun onActivityResult(requestCode: Int, resultCode: Int, data: android.content.Intent?) {
    super.onActivityResult(requestCode, resultCode, data)
    if (reactHost?.currentReactContext == null) intent.putExtra("app.ombrin.latePhoto", data?.data)
  }
}
`;

/**
 * The system may end the app while its user is in the album. The answer then comes before there is any
 * JavaScript, and waits in the intent until "modules/late-photo" is asked for it.
 */
const withLatePhoto = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, ({ modResults, ...activity }) => ({
    ...activity,
    modResults: { ...modResults, contents: addToActivity(modResults.contents, LATE_PHOTO) },
  }));

const WHOLE_WORDS = `
  override fun getResources(): android.content.res.Resources =
    super.getResources().also {
      if (android.os.Build.VERSION.SDK_INT >= 31) it.configuration.fontWeightAdjustment = 0
    }
}
`;

/**
 * Android draws texts bolder for those who want it, and React Native measures them without: the last
 * words of each would be cut off. Version 0.87 measures them as they are drawn.
 */
const withWholeWords = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, ({ modResults, ...activity }) => ({
    ...activity,
    modResults: { ...modResults, contents: addToActivity(modResults.contents, WHOLE_WORDS) },
  }));

const KEPT_BACK = ['root', 'file', 'database', 'sharedpref', 'external']
  .map((domain) => `<exclude domain="${domain}" path="."/>`)
  .join('');

/**
 * A new phone that takes over an old one's files would have its tokens and its device id too, and
 * newer Androids ask for this beside `allowBackup`. The chats come from the server.
 */
const withoutTransfer = (config: ExpoConfig): ExpoConfig =>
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
          `<data-extraction-rules><cloud-backup>${KEPT_BACK}</cloud-backup><device-transfer>${KEPT_BACK}</device-transfer></data-extraction-rules>\n`,
        );
        return mod;
      },
    ],
  );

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
    runtimeVersion: RUNTIME_VERSION,
    ios: {
      ...ios,
      bundleIdentifier: env.IOS_BUNDLE_ID ?? ios?.bundleIdentifier,
      infoPlist: {
        ...ios?.infoPlist,
        OmbrinDistributionChannel: channel,
        ...(appGroup && { OmbrinAppGroup: appGroup }),
      },
      ...(appGroup && { entitlements: { 'com.apple.security.application-groups': [appGroup] } }),
      ...(linkDomain && { associatedDomains: [`applinks:${linkDomain}`] }),
      privacyManifests,
    },
    android: {
      ...android,
      package: env.ANDROID_PACKAGE ?? android?.package,
      ...(linkDomain && {
        intentFilters: [
          {
            action: 'VIEW',
            autoVerify: true,
            data: [{ scheme: 'https', host: linkDomain, pathPrefix: '/discover-role/' }],
            category: ['BROWSABLE', 'DEFAULT'],
          },
        ],
      }),
    },
    plugins: [...(config.plugins ?? []), ...googleSignIn, ...crashReportUpload],
    updates: { ...config.updates, ...signedUpdates },
    extra: { ...extra, areUpdatesSigned: !!signedUpdates, distributionChannel: channel },
  };
  return withoutTransfer(
    withWholeWords(
      withLatePhoto(
        withSignsOfTheTheme(withChangesThatPass(withChannelInManifest(built, channel))),
      ),
    ),
  );
};
