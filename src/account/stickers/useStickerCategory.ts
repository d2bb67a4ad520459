import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { changeAtOnce } from '@/core/events';
import { accountAtom, store, useAtomValue } from '@/core/state';

/** The statistics know a category by its name. */
export const describeCategory = ({ name }: StickerCategory) => ({ id: name, type: 'STICKER' });

/** By category, whether the user has added it or removed it, until the catalogue knows. */
type Choices = Record<string, boolean | undefined>;
const choicesAtom = accountAtom<Choices>({});

const choose = (id: string, isAdded: boolean, send: () => Promise<void>): Promise<boolean> =>
  changeAtOnce<Choices>(
    `stickers ${id}`,
    { [id]: isAdded },
    {
      read: () => store.get(choicesAtom),
      show: (changed) => store.set(choicesAtom, (choices) => ({ ...choices, ...changed })),
      async send() {
        await send();
        return { [id]: undefined };
      },
    },
  );

/** Whether the user has a category of the store, and how to add or remove it. */
export function useStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: added,
    stickerStats,
    addOfficialStickerCategory,
    refetchCustomerStickers,
    removeSticker,
  } = useRemoteStickers();
  const { id, name } = category;
  const choice = useAtomValue(choicesAtom)[id];
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: describeCategory(category) });

  const tellFailure = (error: unknown) => {
    tellOnce(error, t('保存失败，请稍后重试'));
    // The server may have done it all the same.
    void refetchCustomerStickers();
  };
  return {
    isAdded: choice ?? added.some((one) => one.id === id),
    // What is just being removed has kept its place.
    canAdd: choice !== undefined || currentOfficialEmojis < maxOfficialEmojis,
    add: () => {
      track('add_emoji_click');
      choose(id, true, () => addOfficialStickerCategory(id, name)).catch(tellFailure);
    },
    remove: () => {
      track('remove_emoji_click');
      choose(id, false, () => removeSticker(id)).catch(tellFailure);
    },
  };
}
