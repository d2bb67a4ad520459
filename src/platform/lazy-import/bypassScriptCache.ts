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
