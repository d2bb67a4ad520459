/**
 * Completes a URL that has no host, because other devices load URLs that are stored with roles and
 * messages. Phones have no page origin, so their builds must be configured with complete URLs.
 */
const addPageOrigin = (url: string): string =>
  /^https?:/i.test(url) ? url : `${globalThis.location?.origin ?? ''}${url}`;

const storageUrl = addPageOrigin(
  process.env.EXPO_PUBLIC_STORAGE_URL ?? `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/`,
);

/**
 * The settings of the build, from environment variables. The bundler replaces each
 * `process.env.NAME` with its value, so the names must be written out. A service without a URL or
 * key is turned off.
 */
export const settings = {
  /** The URLs of the backend. If empty, browsers use the server of the page. */
  apiUrls: {
    test: process.env.EXPO_PUBLIC_API_URL_TEST ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    beta: process.env.EXPO_PUBLIC_API_URL_BETA ?? process.env.EXPO_PUBLIC_API_URL ?? '',
    prod: process.env.EXPO_PUBLIC_API_URL ?? '',
  },
  /**
   * The servers that provide the remote configuration (`configUrl`) and the tokens for file uploads
   * (`provisionUrl`).
   */
  configUrl: process.env.EXPO_PUBLIC_CONFIG_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  provisionUrl: process.env.EXPO_PUBLIC_PROVISION_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  /** The id of this app on the configuration server and on the server for upload tokens. */
  appId: process.env.EXPO_PUBLIC_APP_ID ?? 'ombrinlocal0',
  storageUploadUrl:
    process.env.EXPO_PUBLIC_STORAGE_UPLOAD_URL ??
    `${process.env.EXPO_PUBLIC_API_URL ?? ''}/storage/upload`,
  /** The base URL of uploaded images. The key of an image is appended to it. */
  storageUrl,
  /**
   * The base URL of uploaded sounds. The key of a sound is appended to it. The host may differ from
   * that of images.
   */
  mediaUrl: process.env.EXPO_PUBLIC_MEDIA_URL
    ? addPageOrigin(process.env.EXPO_PUBLIC_MEDIA_URL)
    : storageUrl,
  /** The servers of the feedback page, for normal and for beta users. */
  feedbackUrl: process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  feedbackUrlBeta:
    process.env.EXPO_PUBLIC_FEEDBACK_URL_BETA ?? process.env.EXPO_PUBLIC_FEEDBACK_URL ?? '',
  /** The URL of the website with the legal pages and shared content. */
  siteUrl: addPageOrigin(process.env.EXPO_PUBLIC_SITE_URL ?? process.env.EXPO_PUBLIC_API_URL ?? ''),
  siteUrlBeta: addPageOrigin(
    process.env.EXPO_PUBLIC_SITE_URL_BETA ??
      process.env.EXPO_PUBLIC_SITE_URL ??
      process.env.EXPO_PUBLIC_API_URL ??
      '',
  ),
  contentSiteUrl: addPageOrigin(
    process.env.EXPO_PUBLIC_CONTENT_SITE_URL ?? process.env.EXPO_PUBLIC_API_URL ?? '',
  ),
  /** The currency of the user's wallet. Builds for other markets set another currency. */
  walletCurrency: process.env.EXPO_PUBLIC_WALLET_CURRENCY ?? 'CNY',
  /** The URL of a page that explains why a role's reply can fail. */
  commonErrorsUrl: process.env.EXPO_PUBLIC_COMMON_ERRORS_URL ?? '',
  /** The URL from which users can download the newest version of the app. */
  downloadUrl: process.env.EXPO_PUBLIC_DOWNLOAD_URL ?? '',
  /**
   * The ids of the topics table in the backend's data service, and of the table's view that
   * contains all topics. Topics are ready-made messages that start a conversation.
   */
  topicTableId: process.env.EXPO_PUBLIC_TOPIC_TABLE_ID ?? 'topics',
  topicViewId: process.env.EXPO_PUBLIC_TOPIC_VIEW_ID ?? 'all',
  /** The URL of a web page that converts sounds into other formats. */
  audioConverterUrl: process.env.EXPO_PUBLIC_AUDIO_CONVERTER_URL ?? '',
  crashReportingDsn: process.env.EXPO_PUBLIC_CRASH_REPORTING_DSN ?? '',
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL ?? '',
  attributionToken: process.env.EXPO_PUBLIC_ATTRIBUTION_TOKEN ?? '',
  /** The token of the sign-up event in the attribution service. */
  attributionSignUpEvent: process.env.EXPO_PUBLIC_ATTRIBUTION_SIGN_UP_EVENT ?? '',
  updatesUrl: process.env.EXPO_PUBLIC_UPDATES_URL ?? '',
  distributionChannel: process.env.EXPO_PUBLIC_DISTRIBUTION_CHANNEL ?? '',
} as const;
