import { isBeingUnderstood, mediaInWorkIds, normalizeInterruptedImageUploads } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { byPlace } from '../inOrder';

/** Nothing of the message is drawn differently. */
const looksSame = (a: LocalMessage, b: LocalMessage): boolean =>
  a.content === b.content &&
  a.createdAt === b.createdAt &&
  a.syncStatus === b.syncStatus &&
  Boolean(a.blockedWhenSent) === Boolean(b.blockedWhenSent) &&
  Boolean(a.isPeeked) === Boolean(b.isPeeked) &&
  Boolean(a.isRecalled) === Boolean(b.isRecalled);

/** It was read before the device changed what is shown. */
const isOlder = (read: LocalMessage, shown: LocalMessage): boolean =>
  (read.version ?? 1) < (shown.version ?? 1);

const MINUTE = 60_000;

/**
 * After a reload the server's copy may come first. Only the database knows whether this device has
 * sent the picture, and what it shows; until then it is still being looked at.
 */
const isUndecided = (message: LocalMessage): boolean =>
  !isDatabaseInitialized() &&
  isBeingUnderstood(message) &&
  getServerTime() - message.createdAt < MINUTE;

/** Nobody here is at work on what the picture shows: it stands there until the database says more. */
const isStandIn = (message: LocalMessage): boolean =>
  isBeingUnderstood(message) && !mediaInWorkIds.has(message.id);

/**
 * Messages that were read, with the current ones that they lack, oldest first. Of two copies the
 * current one stays as long as the server does not have it or it is the newer one, and also when
 * nothing has changed, so that its row is not drawn again.
 */
export function mergeRehydratedMessages(
  current: LocalMessage[],
  incoming: LocalMessage[],
): LocalMessage[] {
  // An upload that is under way is among the current ones.
  const undecided = incoming.filter(isUndecided);
  const { updatedMessages } = normalizeInterruptedImageUploads(incoming);
  const merged = new Map(
    [...updatedMessages, ...undecided].map((message) => [message.id, message]),
  );
  for (const message of current) {
    const other = merged.get(message.id);
    const isNews =
      other &&
      !looksSame(message, other) &&
      (isStandIn(message) || (message.syncStatus === 'synced' && !isOlder(other, message)));
    if (!isNews) merged.set(message.id, message);
  }
  return [...merged.values()].sort(byPlace);
}
