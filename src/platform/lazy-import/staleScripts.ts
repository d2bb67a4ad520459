import { reloadAppAsync } from 'expo';

/*
 * What `importLazily` does if a script of the app does not load. It first calls `reloadIfOutdated`,
 * because the server may have a new release. If there is none, but the script has loaded and is
 * broken, it calls `avoidCachedScripts`.
 */

/**
 * The session storage key that prevents repeated reloads. Its value is the URL of the new start
 * script for which the page was last reloaded.
 */
const LAST_RELOAD_KEY = 'reloaded_for';

type LoadScript = (path: string) => Promise<void>;
/** Expo's bundler calls this global function for each dynamic import. */
const bundler = globalThis as { __loadBundleAsync?: LoadScript };
/** The bundler's own function, which `avoidCachedScripts` replaces. */
let loadScript: LoadScript | undefined;

/**
 * Adds a timestamp to the URLs of all scripts that are loaded later. If the login page of a public
 * Wi-Fi responds instead of the server, the bundler and the browser's cache take that page for the
 * script, and would return it again for the same URL.
 */
export function avoidCachedScripts(): void {
  loadScript ??= bundler.__loadBundleAsync;
  const load = loadScript;
  const timestamp = Date.now();
  if (load) bundler.__loadBundleAsync = (path) => load(`${path}?${timestamp}`);
}

/** Returns the URL of a page's start script, which differs between releases. */
const getStartScript = (page: Document) =>
  page.querySelector('body > script[src]')?.getAttribute('src');

/**
 * Reloads the page if the server has a new release, because the scripts of the old release no
 * longer exist. Reloads only once for each release, because a proxy may continue to return the old
 * page.
 */
export async function reloadIfOutdated(): Promise<void> {
  const newScript = await fetchNewStartScript().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(LAST_RELOAD_KEY) === newScript) return;
  sessionStorage.setItem(LAST_RELOAD_KEY, newScript);
  await reloadAppAsync('The server has a new release');
}

/**
 * Resolves to the URL of the start script in the server's newest release, or to undefined if this
 * page is up to date.
 */
async function fetchNewStartScript(): Promise<string | undefined> {
  const response = await fetch('/', { cache: 'no-store' });
  const page = new DOMParser().parseFromString(await response.text(), 'text/html');
  const script = getStartScript(page);
  return script && script !== getStartScript(document) ? script : undefined;
}
