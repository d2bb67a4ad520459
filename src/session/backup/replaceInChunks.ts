interface IdReplacement {
  oldId: string;
  newId: string;
}

/** After this many chunks, a short delay lets the app respond to the user. */
const CHUNKS_BETWEEN_DELAYS = 10;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Returns the first `chunkSize` characters of `text`. If `text` contains an `id` that ends later,
 * returns the text up to the end of the last `id`, so that no `id` is cut in two.
 */
function takeChunk(text: string, chunkSize: number, id: string): string {
  const textAfterLastId = text.split(id).at(-1) ?? '';
  const lastIdEnd = text.length - textAfterLastId.length;
  return text.slice(0, Math.max(chunkSize, lastIdEnd));
}

/**
 * Replaces ids in a long text, one id after another. Works in chunks with delays in between, to keep
 * the app responsive.
 *
 * `overlap` is how many characters after a chunk are searched for an id that begins in the chunk. If
 * an id is longer, the overlap grows automatically.
 */
export async function replaceInChunks(
  text: string,
  replacements: IdReplacement[],
  chunkSize = 102_400,
  overlap = 100,
  delayMs = 10,
): Promise<string> {
  let result = text;
  let chunkCount = 0;
  for (const { oldId, newId } of replacements) {
    if (!oldId) continue;
    const source = result;
    result = '';
    let position = 0;
    while (position < source.length) {
      if (chunkCount > 0 && chunkCount % CHUNKS_BETWEEN_DELAYS === 0) await sleep(delayMs);
      chunkCount += 1;
      const searchedEnd = position + chunkSize + Math.max(overlap, oldId.length - 1);
      const chunk = takeChunk(source.slice(position, searchedEnd), chunkSize, oldId);
      result += chunk.split(oldId).join(newId);
      position += chunk.length;
    }
  }
  return result;
}
