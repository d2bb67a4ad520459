import type { ReplyAction } from './replyAction';

export interface CatalogueSticker {
  id: string;
  name: string;
  image?: string;
}

type FindSticker = (query: { id?: string; name?: string }) => CatalogueSticker | undefined;
type FindSimilarSticker = (name: string) => CatalogueSticker | undefined;

const toText = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Adds the images of a reply's stickers. Drops stickers that the catalogue does not contain. */
export const processStickers = (
  actions: readonly ReplyAction[],
  findSticker: FindSticker,
  findSimilarSticker: FindSimilarSticker,
): ReplyAction[] =>
  actions.flatMap((action) => {
    if (action.type !== 'sticker') return [action];
    const name = toText(action.name);
    const sticker = findSticker({ id: toText(action.id), name }) ?? findSimilarSticker(name ?? '');
    if (!sticker?.image) return [];
    return [{ ...action, id: sticker.id, name: sticker.name, image: sticker.image }];
  });
