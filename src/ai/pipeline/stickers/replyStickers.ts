import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import type { RoleAction } from '../../reply/replyAction';
import { processStickers } from '../../reply/stickerActions';
import {
  findConfiguredSticker,
  findEmotionallySimilarSticker,
  getStickerCatalogue,
  stickerShopQuery,
  userStickersQuery,
  type StickerCatalogue,
} from '../../stickers';

export const getStickersForPrompt = () => getStickerCatalogue().promptStickers;

/**
 * Loads the stickers of the user and of the sticker store. Never rejects: the catalogue leaves out
 * stickers that cannot be loaded, because a chat also works without them.
 */
export async function loadStickerCatalogue(): Promise<StickerCatalogue> {
  // Do not retry, since a reply may be waiting for the stickers.
  const results = await Promise.allSettled([
    queryClient.fetchQuery({ ...userStickersQuery, retry: false }),
    queryClient.fetchQuery({ ...stickerShopQuery, retry: false }),
  ]);
  for (const result of results) {
    if (result.status === 'rejected') logger.warning('Failed to load stickers:', result.reason);
  }
  return getStickerCatalogue();
}

const areStickersCached = (): boolean =>
  queryClient.getQueryData(userStickersQuery.queryKey) !== undefined &&
  queryClient.getQueryData(stickerShopQuery.queryKey) !== undefined;

/**
 * Adds the images of a reply's stickers. If no sticker has the requested name or id, chooses a
 * sticker with a similar emotion. Never rejects.
 */
export async function addStickerImages(actions: RoleAction[]): Promise<RoleAction[]> {
  if (!actions.some(({ type }) => type === 'sticker')) return actions;
  const cachedCatalogue = areStickersCached() ? getStickerCatalogue() : undefined;
  const loading = loadStickerCatalogue();
  // If stickers are cached, use them without waiting. Later replies use the newly loaded stickers.
  const { shownCategories, offeredStickers } = cachedCatalogue ?? (await loading);
  return processStickers(
    actions,
    (query) => findConfiguredSticker(query, shownCategories),
    (name) => findEmotionallySimilarSticker(name, offeredStickers),
  );
}
