import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerCategory } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { inTurn } from '@/core/events';
import { accountAtom, store, useAtomValue } from '@/core/state';

/** The statistics know a category by its name. */
export const describeCategory = ({ name }: StickerCategory) => ({ id: name, type: 'STICKER' });

/** By category, what the user has chosen and the server has not answered yet. */
const choicesAtom = accountAtom<Record<string, { isAdded: boolean } | undefined>>({});

/** Shows a choice at once, until the catalogue has it or the server has refused it. */
async function choose(id: string, isAdded: boolean, send: () => Promise<void>): Promise<void> {
  const choice = { isAdded };
  store.set(choicesAtom, (choices) => ({ ...choices, [id]: choice }));
  try {
    await inTurn(`stickers:${id}`, send);
  } finally {
    store.set(choicesAtom, (choices) =>
      choices[id] === choice ? { ...choices, [id]: undefined } : choices,
    );
  }
}

/** Whether the user has a category of the store, and how to add or remove it. */
export function useStickerCategory(category: StickerCategory) {
  const { t } = useTranslation();
  const {
    hasAddedOfficialStickerCategory: added,
    stickerStats,
    addOfficialStickerCategory,
    removeSticker,
  } = useRemoteStickers();
  const { id, name } = category;
  const choice = useAtomValue(choicesAtom)[id];
  const { currentOfficialEmojis = 0, maxOfficialEmojis = 0 } = stickerStats ?? {};
  const track = (event: string) =>
    sensorTrack.click(event, { content_info: describeCategory(category) });

  // Nothing else on the screen would say that everything has stayed as it was.
  const tellFailure = (error: unknown) => tellOnce(error, t('保存失败，请稍后重试'));
  return {
    isAdded: choice?.isAdded ?? added.some((one) => one.id === id),
    // What is just being removed has kept its place.
    canAdd: !!choice || currentOfficialEmojis < maxOfficialEmojis,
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
