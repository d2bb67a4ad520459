import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { API_STORAGES, APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { memoizeUntilSignOut } from '../events/signals';
import { i18n, toBackendLanguageTag } from '../i18n';
import { SyncStorage } from '../state/syncStorage';

/*
 * The feedback page opens with the user signed in. But the route must not contain the user's tokens,
 * because it appears in the browser's history and in crash reports. So there are two steps:
 *
 * 1. `openFeedbackEmail` opens the web page screen with the URL without tokens, which
 *    `getFeedbackUrlForSignedInUser` returns.
 * 2. The web page screen passes each URL to `addSignInTokensToFeedbackUrl`. Only a URL from step 1
 *    gets the tokens. So a link from outside cannot send the tokens to another page.
 */

/**
 * Returns query parameters that identify the installation. The feedback page expects them
 * unencoded.
 */
function getInstallationQueryParams(): string {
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
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}&${getInstallationQueryParams()}`;
}

/**
 * Returns the URL of the feedback server. Builds without such a server use the backend, which also
 * has a feedback page.
 */
function getFeedbackServerUrl(): string {
  // Testers can change the environment in another tab, so read the stored value to choose the
  // feedback server.
  const isBeta = SyncStorage.getItem(API_STORAGES.ENV) === 'beta';
  const feedbackUrl = isBeta ? settings.feedbackUrlBeta : settings.feedbackUrl;
  // Testers can switch to another backend in another tab. Use the backend of this tab, because the
  // user's tokens are valid only there.
  return feedbackUrl || settings.apiUrls[apiClient.getEnv()];
}

function buildFeedbackUrl(query: string, tag: string | undefined): string {
  const language = toBackendLanguageTag(i18n.language);
  const url = `${getFeedbackServerUrl()}/feedback-next/${APP_ID}?${query}&lang=${language}&mainLang=zh-tw`;
  return tag ? `${url}&tag=${encodeURIComponent(tag)}` : url;
}

/**
 * Maps each URL that `getFeedbackUrlForSignedInUser` has returned to the same URL with the user's
 * tokens. No other URL gets the tokens, so that a link from outside cannot send the tokens to
 * another page.
 */
const getFeedbackUrlsWithSignInTokens = memoizeUntilSignOut(
  () => new Map<string, Promise<string>>(),
);

/**
 * Returns the URL of the feedback page without the user's tokens, so that the tokens do not appear
 * in the browser's history. The web page screen adds the tokens later, but only to exactly this
 * URL, so do not change the URL.
 */
export function getFeedbackUrlForSignedInUser(tag?: string): string {
  const url = buildFeedbackUrl(getInstallationQueryParams(), tag);
  const urlWithTokens = getWebviewQueries().then((query) => buildFeedbackUrl(query, tag));
  getFeedbackUrlsWithSignInTokens().set(url, urlWithTokens);
  return url;
}

/**
 * Adds the user's tokens to a URL that `getFeedbackUrlForSignedInUser` has returned. Returns all
 * other URLs unchanged. Never rejects.
 */
export async function addSignInTokensToFeedbackUrl(url: string): Promise<string> {
  return getFeedbackUrlsWithSignInTokens().get(url) ?? url;
}
