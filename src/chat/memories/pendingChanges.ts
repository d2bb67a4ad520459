import type { MemoryItem } from '@/model';
import { truncateMemoryContent } from '@/roles/memories';

interface MemoryListsToCompare {
  previousMemoryList: readonly MemoryItem[];
  nextMemoryList: readonly MemoryItem[];
}

const getComparableText = ({ content }: MemoryItem): string => truncateMemoryContent(content);

const getTextWithTime = (item: MemoryItem): string | undefined =>
  Number.isFinite(item.clientMemoryTs)
    ? `${item.clientMemoryTs}|${getComparableText(item)}`
    : undefined;

/** Counts the occurrences of each text, so that each occurrence can be matched only once. */
class TextOccurrenceCounter {
  private readonly counts = new Map<string, number>();

  add(text: string): void {
    this.counts.set(text, (this.counts.get(text) ?? 0) + 1);
  }

  /** Removes one occurrence of the text. Returns false if the text does not occur. */
  take(text: string): boolean {
    const count = this.counts.get(text) ?? 0;
    if (count > 0) this.counts.set(text, count - 1);
    return count > 0;
  }
}

/**
 * Returns the indexes of all new memories, which must be created on the server. A memory without an
 * id is new unless the previous list has a memory with the same text, and also the same time if
 * both have a time. Each previous memory can match only one memory.
 */
export function getPendingManualCreateIndexes({
  previousMemoryList,
  nextMemoryList,
}: MemoryListsToCompare): number[] {
  // The texts of the previous memories that can still be matched. A memory with a time matches the
  // same text with the same time, or without a time. A memory without a time matches the same text
  // with any time.
  const allTexts = new TextOccurrenceCounter();
  const timedTexts = new TextOccurrenceCounter();
  const untimedTexts = new TextOccurrenceCounter();
  for (const item of previousMemoryList) {
    const text = getComparableText(item);
    if (!text) continue;
    const timedText = getTextWithTime(item);
    allTexts.add(text);
    if (timedText) timedTexts.add(timedText);
    else untimedTexts.add(text);
  }

  const mustCreate = (item: MemoryItem): boolean => {
    if (item.id) return false;
    // The memory has a client id but no id from the server, so an earlier request to create it has
    // failed. Create it again.
    if (item.clientMemoryId) return true;
    const text = getComparableText(item);
    if (!text) return false;
    const timedText = getTextWithTime(item);
    if (!timedText) return !allTexts.take(text);
    const isKnown = timedTexts.take(timedText) || untimedTexts.take(text);
    if (isKnown) allTexts.take(text);
    return !isKnown;
  };
  return nextMemoryList.flatMap((item, index) => (mustCreate(item) ? [index] : []));
}

/** Returns the indexes of all memories whose text must be updated on the server. */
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
