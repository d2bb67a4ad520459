import { isBeingRecognized, mediaInProgressIds, normalizeInterruptedImageUploads } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { compareMessages } from '../sortMessages';

/** Whether both copies of a message look the same in the list. */
const looksSame = (a: LocalMessage, b: LocalMessage): boolean =>
  a.content === b.content &&
  a.createdAt === b.createdAt &&
  a.syncStatus === b.syncStatus &&
  Boolean(a.blockedWhenSent) === Boolean(b.blockedWhenSent) &&
  Boolean(a.isPeeked) === Boolean(b.isPeeked) &&
  Boolean(a.isRecalled) === Boolean(b.isRecalled);

/** Whether the copy was read before this device changed the message. */
const isOlder = (read: LocalMessage, shown: LocalMessage): boolean =>
  (read.version ?? 1) < (shown.version ?? 1);

const MINUTE_MS = 60_000;

/**
 * Whether to wait for the database before marking an image as failed. After a reload, the server's
 * copy may arrive first, and only the database knows whether this device sent the image, and what
 * it shows.
 */
const isWaitingForDatabase = (message: LocalMessage): boolean =>
  !isDatabaseInitialized() &&
  isBeingRecognized(message) &&
  getServerTime() - message.createdAt < MINUTE_MS;

/**
 * Whether the message is only a placeholder for an image, since nothing in this app is working on
 * it.
 */
const isPlaceholder = (message: LocalMessage): boolean =>
  isBeingRecognized(message) && !mediaInProgressIds.has(message.id);

/**
 * Merges messages that were just read into the shown ones, oldest first. If there are two copies of
 * a message, the shown one stays if it is not uploaded yet, if it is newer, or if both look the
 * same (so that its row does not re-render).
 */
export function mergeRehydratedMessages(
  current: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  // Uploads in progress are among the current messages, so incoming ones count as interrupted.
  const undecided = incoming.filter(isWaitingForDatabase);
  const { updatedMessages } = normalizeInterruptedImageUploads(incoming);
  const merged = new Map(
    [...updatedMessages, ...undecided].map((message) => [message.id, message]),
  );
  for (const message of current) {
    const other = merged.get(message.id);
    const isUpdate =
      other &&
      !looksSame(message, other) &&
      (isPlaceholder(message) || (message.syncStatus === 'synced' && !isOlder(other, message)));
    if (!isUpdate) merged.set(message.id, message);
  }
  return [...merged.values()].sort(compareMessages);
}
