import {
  MomentImageUnderstandStatus as Status,
  type MomentComment,
  type MomentItem,
} from '@/model';
import { toLikeId } from './cloudSyncRecord';

interface MergeableItem {
  id: string;
  createdAt: number;
}

/**
 * Whether an item (a moment, comment or like) was both on this device and in the cloud at the last
 * sync. If the item is now missing on one side, it was deleted there.
 */
type SyncedItemPredicate = (id: string) => boolean;

/**
 * Merges two lists by id, and sorts the result by time. Leaves out items that were deleted on
 * either side since the last sync.
 */
function mergeItems<Item extends MergeableItem>(
  local: readonly Item[],
  remote: readonly Item[],
  wasInSync: SyncedItemPredicate,
  mergeTwo: (local: Item, remote: Item) => Item,
): Item[] {
  const remoteById = new Map(remote.map((item) => [item.id, item]));
  const localIds = new Set(local.map(({ id }) => id));
  const merged: Item[] = [];
  for (const item of local) {
    const counterpart = remoteById.get(item.id);
    if (counterpart) merged.push(mergeTwo(item, counterpart));
    else if (!wasInSync(item.id)) merged.push(item);
  }
  merged.push(...remote.filter(({ id }) => !localIds.has(id) && !wasInSync(id)));
  return merged.sort((first, second) => (first.createdAt ?? 0) - (second.createdAt ?? 0));
}

/**
 * If two devices report different states of image recognition, the later state in this list counts.
 * A device may report a failure only because it lacks the image file.
 */
const IMAGE_STATUSES_WORST_FIRST = [Status.PENDING, Status.FAILED, Status.REJECTED, Status.SUCCESS];

const getImageStatusPriority = ({ imageUnderstandStatus: status }: MomentItem): number =>
  status ? IMAGE_STATUSES_WORST_FIRST.indexOf(status) : -1;

/**
 * Returns the ids of all users who like the moment, according to this device or the cloud backup.
 * Leaves out likes that were withdrawn since the last sync.
 */
function mergeLikes(
  local: MomentItem,
  remote: MomentItem,
  wasInSync: SyncedItemPredicate,
): string[] {
  const localLikes = local.likes ?? [];
  const remoteLikes = remote.likes ?? [];
  return [...new Set([...localLikes, ...remoteLikes])].filter((userId) => {
    const isOnBothSides = localLikes.includes(userId) && remoteLikes.includes(userId);
    return isOnBothSides || !wasInSync(toLikeId(local.id, userId));
  });
}

const keepLocalComment = (local: MomentComment): MomentComment => local;

/**
 * Merges two versions of a moment. Takes the image and its description from the version whose image
 * recognition has progressed further.
 */
function mergeMoment(
  local: MomentItem,
  remote: MomentItem,
  wasInSync: SyncedItemPredicate,
): MomentItem {
  const merged: MomentItem = {
    ...local,
    likes: mergeLikes(local, remote, wasInSync),
    comments: mergeItems(local.comments ?? [], remote.comments ?? [], wasInSync, keepLocalComment),
  };
  if (getImageStatusPriority(remote) > getImageStatusPriority(local)) {
    merged.image = remote.image;
    merged.imageUnderstandStatus = remote.imageUnderstandStatus;
    merged.imageUnderstandId = remote.imageUnderstandId;
    merged.imageUnderstandResult = remote.imageUnderstandResult;
  }
  return merged;
}

/**
 * Merges the moments of two devices. Moments that were deleted on one of the devices stay deleted.
 */
export const mergeMoments = (
  local: readonly MomentItem[],
  remote: readonly MomentItem[],
  wasInSync: SyncedItemPredicate,
): MomentItem[] =>
  mergeItems(local, remote, wasInSync, (localMoment, remoteMoment) =>
    mergeMoment(localMoment, remoteMoment, wasInSync),
  );
