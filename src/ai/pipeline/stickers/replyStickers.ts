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
} from '../../stickers';

export const getStickersForPrompt = () => getStickerCatalogue().promptStickers;

/**
 * Loads all stickers into the cache: those of the user and those of the sticker store. Never
 * rejects, since a chat also works without stickers.
 */
export async function loadStickersIntoCache(): Promise<void> {
  // Do not retry, since a reply may be waiting for the stickers.
  const results = await Promise.allSettled([
    queryClient.fetchQuery({ ...userStickersQuery, retry: false }),
    queryClient.fetchQuery({ ...stickerShopQuery, retry: false }),
  ]);
  for (const result of results) {
    if (result.status === 'rejected') logger.warning('Failed to load stickers:', result.reason);
  }
}

const isStickerQueryLoaded = ({
  queryKey,
}: typeof userStickersQuery | typeof stickerShopQuery): boolean =>
  queryClient.getQueryData<unknown>(queryKey) !== undefined;

/**
 * Adds the images of a reply's stickers. If no sticker has the requested name or id, chooses a
 * sticker with a similar emotion. Never rejects.
 */
export async function addStickerImages(actions: RoleAction[]): Promise<RoleAction[]> {
  if (!actions.some(({ type }) => type === 'sticker')) return actions;
  const areStickersCached =
    isStickerQueryLoaded(userStickersQuery) && isStickerQueryLoaded(stickerShopQuery);
  // If the stickers are cached, use them, even if they are outdated, and update them for later
  // replies.
  if (areStickersCached) void loadStickersIntoCache();
  else await loadStickersIntoCache();
  const { shownCategories, offeredStickers } = getStickerCatalogue();
  return processStickers(
    actions,
    (query) => findConfiguredSticker(query, shownCategories),
    (name) => findEmotionallySimilarSticker(name, offeredStickers),
  );
}
