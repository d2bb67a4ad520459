import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import type { ReplyAction } from '../../reply/replyAction';
import { processStickers } from '../../reply/stickerActions';
import {
  findConfiguredSticker,
  findEmotionallySimilarSticker,
  getStickerCatalogue,
  ownStickers,
  stickerStore,
} from '../../stickers';

/** The stickers as a prompt offers them. */
export const getOfferedStickers = () => getStickerCatalogue().offeredList;

/** Never rejects: without its stickers a chat is still a chat. */
export async function loadStickers(): Promise<void> {
  try {
    // A reply may be waiting, and not for further tries.
    await Promise.all([
      queryClient.fetchQuery({ ...ownStickers, retry: false }),
      queryClient.fetchQuery({ ...stickerStore, retry: false }),
    ]);
  } catch (error) {
    logger.warning('Failed to load stickers:', error);
  }
}

const isLoaded = ({ queryKey }: typeof ownStickers | typeof stickerStore): boolean =>
  queryClient.getQueryData<unknown>(queryKey) !== undefined;

/** Gives the stickers of a reply their pictures: by name, by id, or else by mood. */
export async function resolveStickers(actions: ReplyAction[]): Promise<ReplyAction[]> {
  if (!actions.some(({ type }) => type === 'sticker')) return actions;
  const isKnown = isLoaded(ownStickers) && isLoaded(stickerStore);
  const loading = loadStickers();
  // A reply does not wait for newer lists than those that are there.
  if (!isKnown) await loading;
  const { shownCategories, offeredStickers } = getStickerCatalogue();
  return processStickers(
    actions,
    (query) => findConfiguredSticker(query, shownCategories),
    (name) => findEmotionallySimilarSticker(name, offeredStickers),
  );
}
