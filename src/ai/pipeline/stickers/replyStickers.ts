import { queryOptions } from '@tanstack/react-query';
import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { queryClient, queryKeys } from '@/core/query';
import { getStickerConfigList } from '@/core/remote-config';
import type { ReplyAction } from '../../reply/replyAction';
import { processStickers, type CatalogueSticker } from '../../reply/stickerActions';

/** A sticker of the user's own, or the mark of a category that was added from the store. */
interface OwnSticker extends CatalogueSticker {
  source?: string;
}

const staleTime = 5 * 60 * 1000;

const ownStickers = queryOptions({
  queryKey: [queryKeys.customStickers],
  queryFn: () => apiClient.get<OwnSticker[]>('/v1/emoji/list'),
  staleTime,
});

const stickerStore = queryOptions({
  queryKey: [queryKeys.remoteStickers],
  queryFn: getStickerConfigList,
  staleTime,
});

/** What the user and the roles can send, as far as it is loaded. */
function getStickers(): CatalogueSticker[] {
  const own = queryClient.getQueryData(ownStickers.queryKey) ?? [];
  const { categories = [] } = queryClient.getQueryData(stickerStore.queryKey) ?? {};
  const isAdded = (id: string) =>
    own.some((entry) => entry.source === 'official' && entry.id === id);
  return [
    ...own.filter(({ source }) => source !== 'official'),
    ...categories.filter(({ id }) => isAdded(id)).flatMap(({ stickers }) => stickers),
  ].filter(({ image }) => image);
}

/** The stickers as a prompt offers them. */
export const getOfferedStickers = () => getStickers().map(({ id, name }) => ({ id, name }));

/** Never rejects: without its stickers a chat is still a chat. */
export async function loadStickers(): Promise<void> {
  try {
    await Promise.all([queryClient.fetchQuery(ownStickers), queryClient.fetchQuery(stickerStore)]);
  } catch (error) {
    logger.warning('Failed to load stickers:', error);
  }
}

/** Gives the stickers of a reply their pictures, by name or else by id. */
export async function resolveStickers(actions: ReplyAction[]): Promise<ReplyAction[]> {
  if (!actions.some(({ type }) => type === 'sticker')) return actions;
  await loadStickers();
  const stickers = getStickers();
  const find = ({ id, name }: { id?: string; name?: string }) =>
    stickers.find((sticker) => sticker.id === id && sticker.name === name) ??
    stickers.find((sticker) => sticker.name === name) ??
    stickers.find((sticker) => sticker.id === id);
  return processStickers(actions, find, () => undefined);
}
