interface IdReplacement {
  oldId: string;
  newId: string;
}

/** After this many chunks, a short delay lets the app respond to the user. */
const CHUNKS_BETWEEN_DELAYS = 10;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Replaces ids in a long text. Each replacement also applies to the result of the previous ones.
 *
 * Works in chunks with delays in between, to keep the app responsive. An id can begin in one chunk
 * and end in the next, so the last `overlap` characters of a chunk are searched again together with
 * the next chunk. If an id is longer, the overlap grows automatically.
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
  for (const replacement of replacements) {
    if (!replacement.oldId) continue;
    const source = result;
    result = '';
    let overlappingText = '';
    for (let start = 0; start < source.length; start += chunkSize) {
      if (chunkCount > 0 && chunkCount % CHUNKS_BETWEEN_DELAYS === 0) await sleep(delayMs);
      chunkCount += 1;
      const chunk = overlappingText + source.slice(start, start + chunkSize);
      const { finishedText, textToSearchAgain } = replaceIdInChunk(chunk, replacement, overlap);
      result += finishedText;
      overlappingText = textToSearchAgain;
    }
    result += overlappingText;
  }
  return result;
}

/**
 * Replaces the id in one chunk. Returns the end of the chunk as `textToSearchAgain`, because an id
 * may begin there and end in the next chunk. `textToSearchAgain` contains no inserted ids. If a new
 * id contains the old id, a second search would replace that part again.
 */
function replaceIdInChunk(
  chunk: string,
  { oldId, newId }: IdReplacement,
  overlap: number,
): { finishedText: string; textToSearchAgain: string } {
  const parts = chunk.split(oldId);
  const textAfterLastId = parts.pop() ?? '';
  const overlapLength = Math.max(overlap, oldId.length - 1);
  const overlapStart = Math.max(0, textAfterLastId.length - overlapLength);
  return {
    finishedText:
      parts.map((part) => part + newId).join('') + textAfterLastId.slice(0, overlapStart),
    textToSearchAgain: textAfterLastId.slice(overlapStart),
  };
}
