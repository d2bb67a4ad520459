import { reloadAppAsync } from 'expo';

const RETRY_DELAY_MS = 2000;
/** Session storage: the start script of the release that the page was last reloaded for. */
const RELOADED_FOR_KEY = 'reloaded_for';

/**
 * Loads a part of the app over the network. `load` contains the dynamic import. Without a network,
 * this retries until it succeeds. Rejects if the part was loaded but is broken.
 */
export async function importLazily<Piece>(load: () => Promise<Piece>): Promise<Piece> {
  try {
    return await load();
  } catch (error) {
    // Check for a new release after any error: some servers respond with a page where a script is
    // missing, which then fails as a script.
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
 * Adds a timestamp to the addresses of all scripts that are loaded later. If something on the way,
 * such as the login page of a public Wi-Fi, responds in place of the server, its page counts as a
 * loaded script. The bundler and the browser's cache would return it again for the same address.
 */
function avoidCachedScripts(): void {
  loadScript ??= bundler.__loadBundleAsync;
  const load = loadScript;
  const timestamp = Date.now();
  if (load) bundler.__loadBundleAsync = (path) => load(`${path}?${timestamp}`);
}

/** Returns the address of a page's start script. Each release has another one. */
const getStartScript = (page: Document) =>
  page.querySelector('body > script[src]')?.getAttribute('src');

/**
 * Reloads the page if the server has a new release, because the scripts of the old one are gone.
 * Reloads only once for each release: a proxy may continue to return the old page.
 */
async function reloadIfOutdated(): Promise<void> {
  const newScript = await fetchNewStartScript().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(RELOADED_FOR_KEY) === newScript) return;
  sessionStorage.setItem(RELOADED_FOR_KEY, newScript);
  await reloadAppAsync('The server has a new release');
}

/** Returns the start script of the server's release, or undefined if this page is up to date. */
async function fetchNewStartScript(): Promise<string | undefined> {
  const response = await fetch('/', { cache: 'no-store' });
  const page = new DOMParser().parseFromString(await response.text(), 'text/html');
  const script = getStartScript(page);
  return script && script !== getStartScript(document) ? script : undefined;
}
