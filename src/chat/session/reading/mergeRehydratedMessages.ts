import {
  isMediaStillBeingProcessed,
  messageIdsWithRunningUpload,
  normalizeInterruptedImageUploads,
} from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { compareMessagesByTime } from '../sortMessagesByTime';

/** Whether both copies of a message look the same in the list. */
const hasSameContentAndStatus = (a: LocalMessage, b: LocalMessage): boolean =>
  a.content === b.content &&
  a.createdAt === b.createdAt &&
  a.syncStatus === b.syncStatus &&
  Boolean(a.blockedWhenSent) === Boolean(b.blockedWhenSent) &&
  Boolean(a.isPeeked) === Boolean(b.isPeeked) &&
  Boolean(a.isRecalled) === Boolean(b.isRecalled);

/** Whether this device has changed a message since the stored copy was read. */
const isStoredCopyOlder = (stored: LocalMessage, shown: LocalMessage): boolean =>
  (stored.version ?? 1) < (shown.version ?? 1);

const MINUTE_MS = 60_000;

/**
 * Whether it is too early to mark an image as failed, because the database is not open yet. The
 * database shows whether this device was sending the image.
 */
const isUploadStateStillUnknown = (message: LocalMessage): boolean =>
  !isDatabaseInitialized() &&
  isMediaStillBeingProcessed(message) &&
  getServerTime() - message.createdAt < MINUTE_MS;

/**
 * Whether the message has an image or a recording whose upload or conversion to text was
 * interrupted, for example by a reload.
 */
const isMediaProcessingInterrupted = (message: LocalMessage): boolean =>
  isMediaStillBeingProcessed(message) && !messageIdsWithRunningUpload.has(message.id);

/**
 * Adds messages from the device or the server to the shown messages, and sorts all of them by time.
 * If a message is already shown, the new copy replaces it only if the two copies look different,
 * and one of these conditions is met:
 * - The shown copy is uploaded, and is not newer than the new copy.
 * - The upload of the message's image or recording, or its conversion to text, was interrupted.
 */
export function mergeRehydratedMessages(
  current: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  // `normalizeInterruptedImageUploads` marks unfinished uploads as failed. Until the database is
  // open, the app cannot know whether a recent upload was really interrupted, so keep those
  // messages (`undecided`) unchanged.
  const undecided = incoming.filter(isUploadStateStillUnknown);
  const { updatedMessages } = normalizeInterruptedImageUploads(incoming);
  const merged = new Map(
    [...updatedMessages, ...undecided].map((message) => [message.id, message]),
  );
  for (const message of current) {
    const other = merged.get(message.id);
    const isUpdate =
      other &&
      !hasSameContentAndStatus(message, other) &&
      (isMediaProcessingInterrupted(message) ||
        (message.syncStatus === 'synced' && !isStoredCopyOlder(other, message)));
    if (!isUpdate) merged.set(message.id, message);
  }
  return [...merged.values()].sort(compareMessagesByTime);
}
