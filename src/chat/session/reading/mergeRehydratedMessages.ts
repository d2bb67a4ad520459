import {
  applyRoleRecallLocalState,
  isMediaStillBeingProcessed,
  messageIdsWithRunningUpload,
  normalizeInterruptedImageUploads,
  undisplayedMessageIds,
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
 * Keeps the shown copy of a message if the new copy may lack changes, except after an interrupted
 * upload or conversion to text.
 */
export function mergeRehydratedMessages(
  current: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  // `normalizeInterruptedImageUploads` marks unfinished uploads as failed. Keep messages unchanged
  // while it is too early for that (`undecided`).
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

/**
 * Adds messages from the device or the server to the list of a chat. Skips messages that will be
 * shown later, one after another, as if the role were typing them.
 */
export function addLoadedMessages(
  chatId: string,
  shown: LocalMessage[],
  loaded: LocalMessage[],
): LocalMessage[] {
  const visible = loaded.filter(({ id }) => !undisplayedMessageIds.has(id));
  // With `syncPeeked`, recalled messages that the user has paid to read on another device can also
  // be read on this device.
  const known = applyRoleRecallLocalState(chatId, visible, { syncPeeked: true });
  return mergeRehydratedMessages(shown, known);
}
