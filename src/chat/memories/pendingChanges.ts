import type { MemoryItem } from '@/model';
import { truncateMemoryContent } from '@/roles/memories';

interface Lists {
  previousMemoryList: readonly MemoryItem[];
  nextMemoryList: readonly MemoryItem[];
}

const getText = ({ content }: MemoryItem): string => truncateMemoryContent(content);

const getTimedText = (item: MemoryItem): string | undefined =>
  Number.isFinite(item.clientMemoryTs) ? `${item.clientMemoryTs}|${getText(item)}` : undefined;

/** Counts equal texts, so that each of them is matched only once. */
class Counter {
  private readonly counts = new Map<string, number>();

  add(text: string): void {
    this.counts.set(text, (this.counts.get(text) ?? 0) + 1);
  }

  /** Removes one occurrence of the text. Returns false if there is none left. */
  take(text: string): boolean {
    const count = this.counts.get(text) ?? 0;
    if (count > 0) this.counts.set(text, count - 1);
    return count > 0;
  }
}

/**
 * Returns the indexes of the memories that have to be created on the server. Memories without an id
 * are compared with the previous list by time and text.
 */
export function getPendingManualCreateIndexes({
  previousMemoryList,
  nextMemoryList,
}: Lists): number[] {
  const [all, timed, untimed] = [new Counter(), new Counter(), new Counter()];
  for (const item of previousMemoryList) {
    const text = getText(item);
    if (!text) continue;
    const timedText = getTimedText(item);
    all.add(text);
    if (timedText) timed.add(timedText);
    else untimed.add(text);
  }

  const mustCreate = (item: MemoryItem): boolean => {
    if (item.id) return false;
    // The memory has a client id but no server id, so an earlier request has failed.
    if (item.clientMemoryId) return true;
    const text = getText(item);
    if (!text) return false;
    const timedText = getTimedText(item);
    if (!timedText) return !all.take(text);
    const isKnown = timed.take(timedText) || untimed.take(text);
    if (isKnown) all.take(text);
    return !isKnown;
  };
  return nextMemoryList.flatMap((item, index) => (mustCreate(item) ? [index] : []));
}

/** Returns the indexes of the memories whose text has to be updated on the server. */
export function getPendingManualContentUpdateIndexes({
  previousMemoryList,
  nextMemoryList,
}: Lists): number[] {
  const texts = new Map(previousMemoryList.map((item) => [item.id, getText(item)]));
  const isUpdate = (item: MemoryItem): boolean =>
    Boolean(item.id) &&
    (Boolean(item.pendingUpdate) || (texts.has(item.id) && texts.get(item.id) !== getText(item)));
  return nextMemoryList.flatMap((item, index) => (isUpdate(item) ? [index] : []));
}
