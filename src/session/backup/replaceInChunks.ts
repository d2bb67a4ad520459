export interface IdReplacement {
  oldId: string;
  newId: string;
}

/** How many windows are worked through before the screen gets its turn. */
const WINDOWS_PER_TURN = 10;

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Replaces from `start` on up to `end`, or a little further when an id stands on that border. */
function replaceWindow(
  text: string,
  { oldId, newId }: IdReplacement,
  { start, end, overlap }: { start: number; end: number; overlap: number },
): { replaced: string; next: number } {
  const reach = text.slice(start, end + Math.max(overlap, oldId.length - 1));
  let replaced = '';
  let from = 0;
  for (let at = reach.indexOf(oldId); at >= 0; at = reach.indexOf(oldId, from)) {
    replaced += reach.slice(from, at) + newId;
    from = at + oldId.length;
  }
  const next = Math.max(from, end - start);
  return { replaced: replaced + reach.slice(from, next), next: start + next };
}

/**
 * Replaces every occurrence of each old id, one pair after the other. A long text is worked
 * through in windows with pauses between, so that the app does not stand still meanwhile.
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
    for (let window = 1; start < source.length; window += 1) {
      const end = window * chunkSize;
      const { replaced, next } = replaceWindow(source, replacement, { start, end, overlap });
      result += replaced;
      start = next;
      const isLast = end >= source.length;
      if (window % WINDOWS_PER_TURN === 0 && !isLast) await wait(delayMs);
    }
  }
  return result;
}
