import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { API_STORAGES, APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { createPerSessionValue } from '../events/signals';
import { i18n, toBackendLanguageTag } from '../i18n';
import { SyncStorage } from '../state/syncStorage';

/**
 * Returns query parameters that identify the installation. The feedback page expects them
 * unencoded.
 */
function getInstallationQuery(): string {
  const attributes = JSON.stringify({
    buildNo: APP_IDENTITY_HEADERS['App-BuildNo'],
    bundleId: APP_IDENTITY_HEADERS['App-BundleId'],
    os: APP_IDENTITY_HEADERS.OS,
    osVersion: APP_IDENTITY_HEADERS['OS-Version'],
  });
  const version = APP_IDENTITY_HEADERS['App-Version'];
  return `version=${version}&deviceId=${getUUID()}&attachedAttributes=${attributes}`;
}

/**
 * Returns query parameters that sign the user in on the company's web pages. Never rejects: if the
 * tokens cannot be refreshed, the parameters are empty, and the page opens without a user.
 */
export async function getWebviewQueries(): Promise<string> {
  const { token, refreshToken } = await apiClient.updateToken();
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}&${getInstallationQuery()}`;
}

/**
 * Returns the URL of the feedback server. Without a configured server, returns that of the backend.
 */
function getFeedbackServerUrl(): string {
  // Read the environment from the storage, because another tab may have switched it. `getEnv` below
  // returns the environment that this tab uses until the next start.
  const isBeta = SyncStorage.getItem(API_STORAGES.ENV) === 'beta';
  const configuredHost = isBeta ? settings.feedbackUrlBeta : settings.feedbackUrl;
  return configuredHost || settings.apiUrls[apiClient.getEnv()];
}

function buildFeedbackUrl(query: string, tag: string | undefined): string {
  const language = toBackendLanguageTag(i18n.language);
  const url = `${getFeedbackServerUrl()}/feedback-next/${APP_ID}?${query}&lang=${language}&mainLang=zh-tw`;
  return tag ? `${url}&tag=${encodeURIComponent(tag)}` : url;
}

/**
 * Maps each URL that `createFeedbackUrl` has returned in this session to the same URL with the
 * user's tokens. Read by `fetchSignedInUrl`.
 */
const getSignedInUrls = createPerSessionValue(() => new Map<string, Promise<string>>());

/**
 * Returns the URL of the feedback page, and starts to fetch the user's tokens for it. Pass this URL
 * unchanged to the web page screen, which adds the tokens with `fetchSignedInUrl`. The URL itself
 * must not contain the tokens: it becomes part of the route, which browsers store in their history
 * and crash reports include.
 */
export function createFeedbackUrl(tag?: string): string {
  const url = buildFeedbackUrl(getInstallationQuery(), tag);
  const signedInUrl = getWebviewQueries().then((query) => buildFeedbackUrl(query, tag));
  getSignedInUrls().set(url, signedInUrl);
  return url;
}

/**
 * Adds the user's tokens to a URL from `createFeedbackUrl`. Returns any other URL unchanged, so
 * that no other page gets the tokens. Also returns a URL from before a reload or a new sign-in
 * unchanged. The feedback page then opens without a user. Never rejects.
 */
export async function fetchSignedInUrl(url: string): Promise<string> {
  return getSignedInUrls().get(url) ?? url;
}
