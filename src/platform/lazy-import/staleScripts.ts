import { reloadAppAsync } from 'expo';

/*
 * What `importCodeChunkWithRetry` does if a script of the app does not load. It first calls
 * `reloadPageIfOutdated`, because the server may have a new release. If there is none, but the
 * script has loaded and is broken, it calls `bypassScriptCache`.
 */

/**
 * The session storage key for the URL of the entry script that caused the last reload. Prevents
 * endless reloads because of the same script.
 */
const RELOAD_CAUSE_KEY = 'reloaded_for';

type LoadScript = (path: string) => Promise<void>;
/**
 * Contains the function with which Expo's bundler loads scripts. If an update of Expo renames this
 * function, `bypassScriptCache` has no effect.
 */
const globalWithBundleLoader = globalThis as { __loadBundleAsync?: LoadScript };
/** The original `__loadBundleAsync`. Undefined until `bypassScriptCache` replaces that function. */
let originalLoadScript: LoadScript | undefined;

/**
 * Adds a timestamp to the URLs of all scripts that are loaded later, so that the browser does not
 * use its cache. Instead of a script, the cache may contain the login page of a public Wi-Fi
 * network.
 */
export function bypassScriptCache(): void {
  originalLoadScript ??= globalWithBundleLoader.__loadBundleAsync;
  const loadScript = originalLoadScript;
  if (!loadScript) return;
  const timestamp = Date.now();
  globalWithBundleLoader.__loadBundleAsync = (path) =>
    loadScript(`${path}${path.includes('?') ? '&' : '?'}${timestamp}`);
}

/**
 * Returns the URL of a page's entry script, which differs between releases. `npm test` checks that
 * the page loads no other script.
 */
const getEntryScriptUrl = (page: Document) =>
  page.querySelector('body > script[src]')?.getAttribute('src');

/**
 * Reloads the page if the server has a new release, because the scripts of the old release no
 * longer exist. Reloads only once for each release, because a proxy may still return the old page.
 *
 * Also reloads to show the login page of a public Wi-Fi network, if that page contains a script.
 */
export async function reloadPageIfOutdated(): Promise<void> {
  const newScript = await fetchNewEntryScriptUrl().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(RELOAD_CAUSE_KEY) === newScript) return;
  sessionStorage.setItem(RELOAD_CAUSE_KEY, newScript);
  await reloadAppAsync('The server has a new release');
}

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
