/**
 * Adds the page's origin to an address without a host. The addresses are stored with roles and
 * messages and used on other devices, so they must be complete. Phones have no page, so their builds
 * must set complete addresses.
 */
const withHost = (address: string): string =>
  /^https?:/i.test(address) ? address : `${globalThis.location?.origin ?? ''}${address}`;

const storageUrl = withHost(
  process.env.EXPO_PUBLIC_STORAGE_URL ?? `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/`,
);

/**
 * Settings of the build, from environment variables. The bundler replaces each `process.env.NAME` by
 * its value, so the names cannot be computed. A service without an address or key is disabled.
 */
export const settings = {
  /** Backend addresses. If empty, the web app uses the server that the page came from. */
  apiUrls: {
    test: process.env.EXPO_PUBLIC_API_URL_TEST ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    beta: process.env.EXPO_PUBLIC_API_URL_BETA ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    prod: process.env.EXPO_PUBLIC_API_URL ?? '',
  },
  /** The servers for the remote configuration and for upload tokens. */
  configUrl: process.env.EXPO_PUBLIC_CONFIG_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  provisionUrl: process.env.EXPO_PUBLIC_PROVISION_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  /** The id of the app on those servers. */
  appId: process.env.EXPO_PUBLIC_APP_ID ?? 'ombrinlocal0',
  storageUploadUrl:
    process.env.EXPO_PUBLIC_STORAGE_UPLOAD_URL ??
    `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/upload`,
  /** The address of uploaded images, without their key. */
  storageUrl,
  /** The address of uploaded sounds, without their key. They may be on another host. */
  mediaUrl: process.env.EXPO_PUBLIC_MEDIA_URL
    ? withHost(process.env.EXPO_PUBLIC_MEDIA_URL)
    : storageUrl,
  /** The addresses of the feedback page. */
  feedbackUrl: process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  feedbackUrlBeta:
    process.env.EXPO_PUBLIC_FEEDBACK_URL_BETA ?? process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  /** The addresses of the legal pages and of shared content. */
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
  /** The currency of the user's wallet. Builds for other markets change it. */
  walletCurrency: process.env.EXPO_PUBLIC_WALLET_CURRENCY ?? 'CNY',
  /** The address of a page that explains why a role's reply may fail. */
  commonErrorsUrl: process.env.EXPO_PUBLIC_COMMON_ERRORS_URL ?? '',
  /** The address for downloading the latest version of the app. */
  downloadUrl: process.env.EXPO_PUBLIC_DOWNLOAD_URL ?? '',
  /** The ids of the topics table in the backend's data service, and of its view with all topics. */
  topicTableId: process.env.EXPO_PUBLIC_TOPIC_TABLE_ID ?? 'topics',
  topicViewId: process.env.EXPO_PUBLIC_TOPIC_VIEW_ID ?? 'all',
  /** The address of a web page that converts sounds into other formats. */
  audioConverterUrl: process.env.EXPO_PUBLIC_AUDIO_CONVERTER_URL ?? '',
  crashReportingDsn: process.env.EXPO_PUBLIC_CRASH_REPORTING_DSN ?? '',
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL ?? '',
  attributionToken: process.env.EXPO_PUBLIC_ATTRIBUTION_TOKEN ?? '',
  /** The token of the sign-up event in the attribution service. */
  attributionSignUpEvent: process.env.EXPO_PUBLIC_ATTRIBUTION_SIGN_UP_EVENT ?? '',
  updatesUrl: process.env.EXPO_PUBLIC_UPDATES_URL ?? '',
  distributionChannel: process.env.EXPO_PUBLIC_DISTRIBUTION_CHANNEL ?? '',
} as const;
