import { reloadAppAsync } from 'expo';

const RETRY_DELAY_MS = 2000;
/**
 * The session storage key for the URL of the newest start script for which this page was reloaded.
 */
const RELOADED_FOR_KEY = 'reloaded_for';

/**
 * Loads a part of the app over the network. `load` contains the dynamic import. If there is no
 * network, retries until it succeeds. Rejects if the part was loaded but is broken.
 */
export async function importLazily<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  try {
    return await load();
  } catch (error) {
    // Check for a new release after any error, because some servers respond with a web page if a
    // script does not exist any more.
    await reloadIfOutdated();
    const isNetworkError = (error as Error).name === 'AsyncRequireError';
    if (!isNetworkError) {
      avoidCachedScripts();
      throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    return importLazily(load);
  }
}

type LoadScript = (path: string) => Promise<void>;
/** Expo's bundler calls this global function for each dynamic import. */
const bundler = globalThis as { __loadBundleAsync?: LoadScript };
let loadScript: LoadScript | undefined;

/**
 * Adds a timestamp to the URLs of all scripts that are loaded later. If the login page of a public
 * Wi-Fi responds instead of the server, the bundler and the browser's cache take that page for the
 * script, and would return it again for the same URL.
 */
function avoidCachedScripts(): void {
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
async function reloadIfOutdated(): Promise<void> {
  const newScript = await fetchNewStartScript().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(RELOADED_FOR_KEY) === newScript) return;
  sessionStorage.setItem(RELOADED_FOR_KEY, newScript);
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
