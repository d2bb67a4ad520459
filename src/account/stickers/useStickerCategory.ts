import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';

/** The statistics know a category by its name. */
export const describeCategory = ({ name }: StickerCategory) => ({ id: name, type: 'STICKER' });

/** Whether the user has a category of the store, and how to add or remove it. */
export function useStickerCategory(category: StickerCategory) {
  const {
    hasAddedOfficialStickerCategory: added,
    stickerStats,
    addOfficialStickerCategory,
    removeSticker,
  } = useRemoteStickers();
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: describeCategory(category) });

  // A failure leaves everything as it is, and the API client has told of it.
  const ignoreFailure = () => undefined;
  return {
    isAdded: added.some(({ id }) => id === category.id),
    canAdd: currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      addOfficialStickerCategory(category.id, category.name).catch(ignoreFailure);
    },
    remove: () => {
      track('remove_emoji_click');
      removeSticker(category.id).catch(ignoreFailure);
    },
  };
}
