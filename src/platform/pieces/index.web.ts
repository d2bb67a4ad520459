import { reloadAppAsync } from 'expo';

const PAUSE = 2000;
const RELOADED_FOR = 'reloaded_for';

/** Brings a piece of the app over the network, however long that takes. */
export async function loadPiece<Piece>(read: () => Promise<Piece>): Promise<Piece> {
  try {
    return await read();
  } catch (error) {
    // A server may answer with a page where a file is missing, so any failure may mean that.
    await takeNewRelease();
    // Only the network is worth waiting for.
    if ((error as Error).name !== 'AsyncRequireError') {
      askElsewhere();
      throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
    return loadPiece(read);
  }
}

type LoadScript = (path: string) => Promise<void>;
/** Where the bundler looks for its loader. */
const loader = globalThis as { __loadBundleAsync?: LoadScript };
let loadScript: LoadScript | undefined;

/**
 * A script that came and brought nothing, such as a page of the hotel's, counts as loaded, and a
 * browser may keep it as well. Under another address the next try gets a new one.
 */
function askElsewhere(): void {
  loadScript ??= loader.__loadBundleAsync;
  const load = loadScript;
  const mark = Date.now();
  if (load) loader.__loadBundleAsync = (path) => load(`${path}?${mark}`);
}

/** The script that a page starts with. Its name holds a hash of its content. */
const firstScript = (page: Document) =>
  page.querySelector('body > script[src]')?.getAttribute('src');

/**
 * A new release takes the pieces of the old one away; then the page starts afresh where it is.
 * It does so once for each release, since something on the way may go on giving the old page.
 */
async function takeNewRelease(): Promise<void> {
  const newScript = await findNewScript().catch(() => undefined);
  if (!newScript || sessionStorage.getItem(RELOADED_FOR) === newScript) return;
  sessionStorage.setItem(RELOADED_FOR, newScript);
  await reloadAppAsync('The pieces of this release are gone');
}

async function findNewScript(): Promise<string | undefined> {
  const answer = await fetch('/', { cache: 'no-store' });
  const page = new DOMParser().parseFromString(await answer.text(), 'text/html');
  const script = firstScript(page);
  return script && script !== firstScript(document) ? script : undefined;
}
