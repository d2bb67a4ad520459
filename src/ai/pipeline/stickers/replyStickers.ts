import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import type { ReplyAction } from '../../reply/replyAction';
import { processStickers } from '../../reply/stickerActions';
import {
  findConfiguredSticker,
  findEmotionallySimilarSticker,
  getStickerCatalogue,
  stickerStoreQuery,
  userStickersQuery,
} from '../../stickers';

/** Returns the stickers that a prompt offers to the role. */
export const getOfferedStickers = () => getStickerCatalogue().offeredList;

/** Never rejects, since a chat also works without stickers. */
export async function loadStickers(): Promise<void> {
  try {
    // A reply may be waiting for this, so do not retry.
    await Promise.all([
      queryClient.fetchQuery({ ...userStickersQuery, retry: false }),
      queryClient.fetchQuery({ ...stickerStoreQuery, retry: false }),
    ]);
  } catch (error) {
    logger.warning('Failed to load stickers:', error);
  }
}

const isLoaded = ({ queryKey }: typeof userStickersQuery | typeof stickerStoreQuery): boolean =>
  queryClient.getQueryData<unknown>(queryKey) !== undefined;

/**
 * Adds the images of a reply's stickers. Finds stickers by name or id, or else a similar one by
 * mood.
 */
export async function resolveStickers(actions: ReplyAction[]): Promise<ReplyAction[]> {
  if (!actions.some(({ type }) => type === 'sticker')) return actions;
  const isKnown = isLoaded(userStickersQuery) && isLoaded(stickerStoreQuery);
  const loading = loadStickers();
  // Only wait if no list is loaded yet. An outdated list is good enough.
  if (!isKnown) await loading;
  const { shownCategories, offeredStickers } = getStickerCatalogue();
  return processStickers(
    actions,
    (query) => findConfiguredSticker(query, shownCategories),
    (name) => findEmotionallySimilarSticker(name, offeredStickers),
  );
}
