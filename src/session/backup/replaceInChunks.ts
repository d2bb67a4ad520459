interface IdReplacement {
  oldId: string;
  newId: string;
}

/** After this many chunks, a short delay lets the app respond to the user. */
const CHUNKS_BETWEEN_DELAYS = 10;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Returns the first `chunkSize` characters of `text`, or the text up to the end of its last `id` if
 * that is longer. This way, no `id` is split between two chunks.
 */
function takeChunk(text: string, chunkSize: number, id: string): string {
  const textAfterLastId = text.split(id).at(-1) ?? '';
  const lastIdEnd = text.length - textAfterLastId.length;
  return text.slice(0, Math.max(chunkSize, lastIdEnd));
}

/**
 * Replaces ids in a long text, one after another. Short delays keep the app responsive.
 *
 * An id may extend beyond the end of a chunk, so each search covers at least `overlap` more
 * characters.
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
