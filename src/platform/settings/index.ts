/**
 * These addresses are stored with roles and messages, shared and read on other devices, where
 * one without a host leads nowhere. A build that names none means the server that the page came
 * from; a phone has no page, so its build has to name them.
 */
const withHost = (address: string): string =>
  /^https?:/i.test(address) ? address : `${globalThis.location?.origin ?? ''}${address}`;

const storageUrl = withHost(
  process.env.EXPO_PUBLIC_STORAGE_URL ?? `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/`,
);

/**
 * Settings of the build. Each is an environment variable when the bundle is made; the bundler
 * puts the value in, so every one must be spelled out. An absent address or key leaves the
 * service that it belongs to quiet.
 */
export const settings = {
  /** Backend addresses. Without one, the web app talks to the server that it came from. */
  apiUrls: {
    test: process.env.EXPO_PUBLIC_API_URL_TEST ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    beta: process.env.EXPO_PUBLIC_API_URL_BETA ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    prod: process.env.EXPO_PUBLIC_API_URL ?? '',
  },
  /** The platform that serves remote configuration and upload tokens. */
  configUrl: process.env.EXPO_PUBLIC_CONFIG_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  provisionUrl: process.env.EXPO_PUBLIC_PROVISION_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  /** The app's project there. */
  appId: process.env.EXPO_PUBLIC_APP_ID ?? 'ombrinlocal0',
  storageUploadUrl:
    process.env.EXPO_PUBLIC_STORAGE_UPLOAD_URL ??
    `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/upload`,
  /** Stored pictures are read from here, followed by their key. */
  storageUrl,
  /** The same for sounds, which a deployment may keep on a host of their own. */
  mediaUrl: process.env.EXPO_PUBLIC_MEDIA_URL
    ? withHost(process.env.EXPO_PUBLIC_MEDIA_URL)
    : storageUrl,
  /** Web hosts of the feedback page; the beta environment has its own. */
  feedbackUrl: process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  feedbackUrlBeta:
    process.env.EXPO_PUBLIC_FEEDBACK_URL_BETA ?? process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  /** Web hosts of the legal pages and of shared content. */
  siteUrl: withHost(process.env.EXPO_PUBLIC_SITE_URL ?? process.env.EXPO_PUBLIC_API_URL ?? ''),
  siteUrlBeta: withHost(
    process.env.EXPO_PUBLIC_SITE_URL_BETA ??
      process.env.EXPO_PUBLIC_SITE_URL ??
      process.env.EXPO_PUBLIC_API_URL ??
      '',
  ),
  contentSiteUrl: withHost(
    process.env.EXPO_PUBLIC_CONTENT_SITE_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  ),
  /** The currency of the user's wallet, which a build for another market changes. */
  walletCurrency: process.env.EXPO_PUBLIC_WALLET_CURRENCY ?? 'CNY',
  /** A page that explains why a role's reply may fail. */
  commonErrorsUrl: process.env.EXPO_PUBLIC_COMMON_ERRORS_URL ?? '',
  /** Where the newest version of the app is to be had. */
  downloadUrl: process.env.EXPO_PUBLIC_DOWNLOAD_URL ?? '',
  /** The table of topics in the backend's data service, and the view that lists them. */
  topicTableId: process.env.EXPO_PUBLIC_TOPIC_TABLE_ID ?? 'topics',
  topicViewId: process.env.EXPO_PUBLIC_TOPIC_VIEW_ID ?? 'all',
  /** A web page that converts sounds into other formats. */
  audioConverterUrl: process.env.EXPO_PUBLIC_AUDIO_CONVERTER_URL ?? '',
  crashReportingDsn: process.env.EXPO_PUBLIC_CRASH_REPORTING_DSN ?? '',
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL ?? '',
  attributionToken: process.env.EXPO_PUBLIC_ATTRIBUTION_TOKEN ?? '',
  /** The attribution service's name for a sign-up. */
  attributionSignUpEvent: process.env.EXPO_PUBLIC_ATTRIBUTION_SIGN_UP_EVENT ?? '',
  updatesUrl: process.env.EXPO_PUBLIC_UPDATES_URL ?? '',
  distributionChannel: process.env.EXPO_PUBLIC_DISTRIBUTION_CHANNEL ?? '',
} as const;
