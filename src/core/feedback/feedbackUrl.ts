import { settings } from '@/platform/settings';
import { apiClient } from '../api';
import { APP_ID, APP_IDENTITY_HEADERS } from '../app/appConfig';
import { getUUID } from '../app/deviceId';
import { memoizeUntilSignOut } from '../events/signals';
import { i18n, toBackendLanguageTag } from '../i18n';

/*
 * The feedback page opens with the user signed in. But the route must not contain the user's tokens,
 * because it appears in the browser's history and in crash reports. So there are two steps:
 *
 * 1. `openFeedbackEmail` opens the web page screen with a URL without tokens, which
 *    `prepareFeedbackUrl` returns and records.
 * 2. The web page screen passes each URL to `addSignInTokensToFeedbackUrl`. Only a recorded URL gets
 *    the tokens, so a link from outside cannot send them to another page.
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
 * Returns query parameters that sign the user in on the company's web pages. Never rejects. If the
 * tokens cannot be refreshed, the pages open without signing the user in.
 */
export async function getWebviewQueries(): Promise<string> {
  const { token, refreshToken } = await apiClient.updateToken();
  return `a_token=${token ?? ''}&r_token=${refreshToken ?? ''}&${getInstallationQueryParams()}`;
}

/** Falls back to the URL of the backend, which also has a feedback page. */
function getFeedbackServerUrl(): string {
  const environment = apiClient.getEnv();
  const feedbackUrl = environment === 'beta' ? settings.feedbackUrlBeta : settings.feedbackUrl;
  return feedbackUrl || settings.apiUrls[environment];
}

function buildFeedbackUrl(query: string, tag: string | undefined): string {
  const language = toBackendLanguageTag(i18n.language);
  const url = `${getFeedbackServerUrl()}/feedback-next/${APP_ID}?${query}&lang=${language}&mainLang=zh-tw`;
  return tag ? `${url}&tag=${encodeURIComponent(tag)}` : url;
}

/** Maps each feedback URL without tokens to a promise of the same URL with tokens. */
const getPreparedUrls = memoizeUntilSignOut(() => new Map<string, Promise<string>>());

/**
 * Returns the URL of the feedback page without the user's tokens. Pass this URL to the web page
 * screen unchanged, because `addSignInTokensToFeedbackUrl` finds the tokens by the URL.
 */
export function prepareFeedbackUrl(tag?: string): string {
  const url = buildFeedbackUrl(getInstallationQueryParams(), tag);
  const urlWithTokens = getWebviewQueries().then((query) => buildFeedbackUrl(query, tag));
  getPreparedUrls().set(url, urlWithTokens);
  return url;
}

/**
 * Adds the user's tokens to a URL that `prepareFeedbackUrl` has returned. Resolves to any other URL
 * unchanged. Never rejects.
 */
export async function addSignInTokensToFeedbackUrl(url: string): Promise<string> {
  return getPreparedUrls().get(url) ?? url;
}
