import { reloadAppAsync } from 'expo';

/**
 * The session storage key for the URL of the entry script that caused the last reload. Prevents
 * endless reloads because of the same script.
 */
const RELOAD_CAUSE_KEY = 'reloaded_for';

/**
 * Returns the URL of a page's entry script, which differs between releases. `npm test` checks that
 * the page loads no other script.
 */
const getEntryScriptUrl = (page: Document) =>
  page.querySelector('body > script[src]')?.getAttribute('src');

/**
 * Checks whether the server has a new release, whose page loads a different script. Resolves to the
 * URL of that script, or to undefined if there is no new release.
 */
async function fetchNewEntryScriptUrl(): Promise<string | undefined> {
  const response = await fetch('/', { cache: 'no-store' });
  // Ignore error pages, which may contain a script but are not a new release. The status 511 is an
  // exception: a public Wi-Fi network requires a login, so reload to show the login page.
  const isErrorPage = !response.ok && response.status !== 511;
  if (isErrorPage) return undefined;
  const page = new DOMParser().parseFromString(await response.text(), 'text/html');
  const script = getEntryScriptUrl(page);
  return script && script !== getEntryScriptUrl(document) ? script : undefined;
}

/**
 * Reloads the page if the server has a new release. The scripts of the old release no longer exist,
 * so the user could open no further parts of the app. Reloads only once for each release, because a
 * proxy may still return the old page.
 *
 * Also reloads to show the login page of a public Wi-Fi network, if that page contains a script.
 */
export async function reloadPageIfOutdated(): Promise<void> {
  const newScript = await fetchNewEntryScriptUrl().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(RELOAD_CAUSE_KEY) === newScript) return;
  sessionStorage.setItem(RELOAD_CAUSE_KEY, newScript);
  await reloadAppAsync('The server has a new release');
}
