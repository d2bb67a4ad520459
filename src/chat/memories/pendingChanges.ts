import type { MemoryItem } from '@/model';
import { truncateMemoryContent } from '@/roles/memories';

interface MemoryListsToCompare {
  previousMemoryList: readonly MemoryItem[];
  nextMemoryList: readonly MemoryItem[];
}

const getComparableText = ({ content }: MemoryItem): string => truncateMemoryContent(content);

const createMemoryComparisonKey = (item: MemoryItem): string | undefined =>
  Number.isFinite(item.clientMemoryTs)
    ? `${item.clientMemoryTs}|${getComparableText(item)}`
    : undefined;

/**
 * Counts how often each text occurs, to compare two lists that may contain the same text several
 * times.
 */
class TextOccurrenceCounter {
  private readonly counts = new Map<string, number>();

  add(text: string): void {
    this.counts.set(text, (this.counts.get(text) ?? 0) + 1);
  }

  /** Removes one occurrence of the text, and returns whether there was one. */
  take(text: string): boolean {
    const count = this.counts.get(text) ?? 0;
    if (count > 0) this.counts.set(text, count - 1);
    return count > 0;
  }
}

/**
 * Returns the positions of the memories that the user has added, which must be created on the
 * server. New memories have no id, so this function compares their texts with the previous list.
 */
export function getPendingManualCreateIndexes({
  previousMemoryList,
  nextMemoryList,
}: MemoryListsToCompare): number[] {
  // Two memories with the same text are the same memory, unless both have a time and the times
  // differ.
  const allTexts = new TextOccurrenceCounter();
  /** Entries that consist of a memory's creation time and text. */
  const timedTexts = new TextOccurrenceCounter();
  /** The texts of memories without a creation time. */
  const untimedTexts = new TextOccurrenceCounter();
  for (const item of previousMemoryList) {
    const text = getComparableText(item);
    if (!text) continue;
    const timedText = createMemoryComparisonKey(item);
    allTexts.add(text);
    if (timedText) timedTexts.add(timedText);
    else untimedTexts.add(text);
  }

  const mustCreate = (item: MemoryItem): boolean => {
    if (item.id) return false;
    // The app may already have sent this memory without receiving its `id`. Sending the memory
    // again is safe, because the server never creates two memories with the same `clientMemoryId`.
    if (item.clientMemoryId) return true;
    const text = getComparableText(item);
    if (!text) return false;
    const timedText = createMemoryComparisonKey(item);
    if (!timedText) return !allTexts.take(text);
    const isKnown = timedTexts.take(timedText) || untimedTexts.take(text);
    if (isKnown) allTexts.take(text);
    return !isKnown;
  };
  return nextMemoryList.flatMap((item, index) => (mustCreate(item) ? [index] : []));
}

/**
 * Returns the positions of the memories whose text must be updated on the server, including
 * memories that the AI has written.
 */
export function getPendingManualContentUpdateIndexes({
  previousMemoryList,
  nextMemoryList,
}: MemoryListsToCompare): number[] {
  const texts = new Map(previousMemoryList.map((item) => [item.id, getComparableText(item)]));
  const mustUpdate = (item: MemoryItem): boolean =>
    Boolean(item.id) &&
    (Boolean(item.pendingUpdate) ||
      (texts.has(item.id) && texts.get(item.id) !== getComparableText(item)));
  return nextMemoryList.flatMap((item, index) => (mustUpdate(item) ? [index] : []));
}
