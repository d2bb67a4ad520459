import {
  MomentImageUnderstandStatus as Status,
  type MomentComment,
  type MomentItem,
} from '@/model';
import { toLikeId } from './cloudCopy';

interface Entry {
  id: string;
  createdAt: number;
}

/** Whether device and cloud had the moment, comment or like alike before either changed. */
type WasAlike = (id: string) => boolean;

/**
 * The entries of both sides, in the order of their times. What was alike once and is missing on one
 * side now was deleted there.
 */
function join<Item extends Entry>(
  own: readonly Item[],
  other: readonly Item[],
  wasAlike: WasAlike,
  joinTwo: (own: Item, other: Item) => Item,
): Item[] {
  const others = new Map(other.map((item) => [item.id, item]));
  const ownIds = new Set(own.map(({ id }) => id));
  const stays = ({ id }: Item) => !wasAlike(id);
  return [
    ...own.flatMap((item) => {
      const twin = others.get(item.id);
      if (twin) return [joinTwo(item, twin)];
      return stays(item) ? [item] : [];
    }),
    ...other.filter((item) => !ownIds.has(item.id) && stays(item)),
  ].sort((one, next) => (one.createdAt ?? 0) - (next.createdAt ?? 0));
}

/** How final each state of a picture is. A device that lacks the file may call it failed. */
const FINALITY = [Status.PENDING, Status.FAILED, Status.REJECTED, Status.SUCCESS];

const getFinality = ({ imageUnderstandStatus: status }: MomentItem): number =>
  status ? FINALITY.indexOf(status) : -1;

/** Who likes a moment; a like that both sides had once and one lacks now was taken back there. */
function joinLikes(own: MomentItem, other: MomentItem, wasAlike: WasAlike): string[] {
  const [mine = [], theirs = []] = [own.likes, other.likes];
  return [...new Set([...mine, ...theirs])].filter(
    (userId) =>
      (mine.includes(userId) && theirs.includes(userId)) || !wasAlike(toLikeId(own.id, userId)),
  );
}

const keepOwnComment = (own: MomentComment): MomentComment => own;

/** Puts together what two devices have made of the same moments. */
export const mergeMoments = (
  own: readonly MomentItem[],
  other: readonly MomentItem[],
  wasAlike: WasAlike,
): MomentItem[] =>
  join(own, other, wasAlike, (mine, theirs) => ({
    ...mine,
    ...(getFinality(theirs) > getFinality(mine) && {
      image: theirs.image,
      imageUnderstandStatus: theirs.imageUnderstandStatus,
      imageUnderstandId: theirs.imageUnderstandId,
      imageUnderstandResult: theirs.imageUnderstandResult,
    }),
    likes: joinLikes(mine, theirs, wasAlike),
    comments: join(mine.comments ?? [], theirs.comments ?? [], wasAlike, keepOwnComment),
  }));
