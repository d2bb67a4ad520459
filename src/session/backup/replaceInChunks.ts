export interface IdReplacement {
  oldId: string;
  newId: string;
}

/** The number of chunks between two pauses. The pauses let the app respond to the user. */
const CHUNKS_PER_PAUSE = 10;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Replaces the id in one chunk of a long text. If an id begins in the chunk and ends after it, the
 * chunk is extended. Returns the position at which the next chunk starts.
 */
function replaceInChunk(
  text: string,
  { oldId, newId }: IdReplacement,
  { start, end, overlap }: { start: number; end: number; overlap: number },
): { replaced: string; nextStart: number } {
  const chunk = text.slice(start, end + Math.max(overlap, oldId.length - 1));
  let replaced = '';
  let copiedLength = 0;
  let idPosition = chunk.indexOf(oldId);
  while (idPosition >= 0) {
    replaced += chunk.slice(copiedLength, idPosition) + newId;
    copiedLength = idPosition + oldId.length;
    idPosition = chunk.indexOf(oldId, copiedLength);
  }
  const chunkLength = Math.max(copiedLength, end - start);
  replaced += chunk.slice(copiedLength, chunkLength);
  return { replaced, nextStart: start + chunkLength };
}

/**
 * Replaces ids in a long text, one after the other. Works in chunks with pauses, to keep the app
 * responsive.
 */
export async function replaceInChunks(
  text: string,
  replacements: IdReplacement[],
  chunkSize = 102_400,
  overlap = 100,
  delayMs = 10,
): Promise<string> {
  let result = text;
  for (const replacement of replacements) {
    if (!replacement.oldId) continue;
    const source = result;
    result = '';
    let start = 0;
    for (let chunkNumber = 1; start < source.length; chunkNumber += 1) {
      const end = chunkNumber * chunkSize;
      const { replaced, nextStart } = replaceInChunk(source, replacement, { start, end, overlap });
      result += replaced;
      start = nextStart;
      const isLast = end >= source.length;
      if (chunkNumber % CHUNKS_PER_PAUSE === 0 && !isLast) await sleep(delayMs);
    }
  }
  return result;
}
