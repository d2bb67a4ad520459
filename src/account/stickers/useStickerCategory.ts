import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';

/** The statistics know a category by its name. */
export const describeCategory = ({ name }: StickerCategory) => ({ id: name, type: 'STICKER' });

/** Whether the user has a category of the store, and how to add or remove it. */
export function useStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: added,
    stickerStats,
    addOfficialStickerCategory,
    removeSticker,
  } = useRemoteStickers();
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: describeCategory(category) });

  // Nothing else on the screen would say that everything has stayed as it was.
  const tellFailure = (error: unknown) => tellOnce(error, t('保存失败，请稍后重试'));
  return {
    isAdded: added.some(({ id }) => id === category.id),
    canAdd: currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      addOfficialStickerCategory(category.id, category.name).catch(tellFailure);
    },
    remove: () => {
      track('remove_emoji_click');
      removeSticker(category.id).catch(tellFailure);
    },
  };
}
