interface IdReplacement {
  oldId: string;
  newId: string;
}

/** The number of chunks between two short delays. During a delay, the app can respond to the user. */
const CHUNKS_BETWEEN_DELAYS = 10;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Replaces ids in a long text. Works in chunks with short delays in between, to keep the app
 * responsive. Each chunk is searched together with the last `overlap` characters of the previous
 * chunk, because an id may lie across the border.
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
    result = await replaceIdInText(result, replacement, { chunkSize, overlap, delayMs });
  }
  return result;
}

async function replaceIdInText(
  text: string,
  { oldId, newId }: IdReplacement,
  { chunkSize, overlap, delayMs }: { chunkSize: number; overlap: number; delayMs: number },
): Promise<string> {
  const carriedLength = Math.max(overlap, oldId.length - 1);
  let result = '';
  /**
   * The end of the previous chunk. It is not part of `result` yet, because it is searched again
   * together with the next chunk.
   */
  let carriedText = '';
  for (let start = 0; start < text.length; start += chunkSize) {
    const chunkIndex = start / chunkSize;
    if (chunkIndex > 0 && chunkIndex % CHUNKS_BETWEEN_DELAYS === 0) await sleep(delayMs);

    const chunk = carriedText + text.slice(start, start + chunkSize);
    const parts = chunk.split(oldId);
    const lastPart = parts.pop() ?? '';
    const replaced = parts.map((part) => part + newId).join('');
    const carriedStart = Math.max(0, lastPart.length - carriedLength);
    result += replaced + lastPart.slice(0, carriedStart);
    carriedText = lastPart.slice(carriedStart);
  }
  return result + carriedText;
}
