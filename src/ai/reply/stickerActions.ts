import type { RoleAction } from './replyAction';

export interface CatalogueSticker {
  id: string;
  name: string;
  image?: string;
}

type StickerFinder = (query: { id?: string; name?: string }) => CatalogueSticker | undefined;
type SimilarStickerFinder = (name: string) => CatalogueSticker | undefined;

const toOptionalString = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Adds the images of a reply's stickers. Drops stickers that the catalogue does not contain. */
export const processStickers = (
  actions: readonly RoleAction[],
  findSticker: StickerFinder,
  findSimilarSticker: SimilarStickerFinder,
): RoleAction[] =>
  actions.flatMap((action) => {
    if (action.type !== 'sticker') return [action];
    const name = toOptionalString(action.name);
    const sticker =
      findSticker({ id: toOptionalString(action.id), name }) ?? findSimilarSticker(name ?? '');
    if (!sticker?.image) return [];
    return [{ ...action, id: sticker.id, name: sticker.name, image: sticker.image }];
  });
