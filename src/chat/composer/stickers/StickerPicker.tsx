import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, useWindowDimensions, View } from 'react-native';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_SOURCE,
  useRemoteStickers,
  type StickerCategory,
  type StickerItem,
} from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { ConfirmModal, ListStandIn, ThemedActivityIndicator } from '@/ui/kit';
import { SheetAbove } from '../SheetAbove';
import { CustomStickerModal } from './CustomStickerModal';
import { AddStickerCell, StickerCell } from './StickerCell';
import { StickerListHeader } from './StickerListHeader';
import { StickerTabs } from './StickerTabs';
import { useNewSticker } from './useNewSticker';
import { useStickerDeletion } from './useStickerDeletion';

const HEIGHT = 350;
/** Of a low window, so that the chat stays in sight. */
const MOST_OF_WINDOW = 0.5;
const COLUMNS = 4;
const GAP = 10;
const ADD_BUTTON = { id: 'ADD_BUTTON', name: '' };

const getShown = ({ stickers }: StickerCategory): StickerItem[] =>
  stickers.filter(({ source }) => source !== OFFICIAL_STICKERS_CATEGORY_SOURCE);

/** The stickers of a row share its room, and so do the last ones. */
const fillRows = (stickers: StickerItem[]): (StickerItem | undefined)[] =>
  Array.from(
    { length: Math.ceil(stickers.length / COLUMNS) * COLUMNS },
    (_, place) => stickers[place],
  );

interface StickerPickerProps {
  onSendSticker: (sticker: StickerItem) => void;
  /** Under the last stickers. */
  bottomInset?: number;
}

/** The panel from which the user sends stickers, and makes and deletes own ones. */
export function StickerPicker({ onSendSticker, bottomInset = 0 }: StickerPickerProps) {
  const { t } = useTranslation();
  const {
    shouldShowStickerCategories: categories,
    isLoading,
    customStickersError,
    refetchStickers,
    checkCanUploadMoreCustomStickers,
  } = useRemoteStickers();
  const [chosenId, setChosenId] = useState<string>();
  const newSticker = useNewSticker();
  const deletion = useStickerDeletion();

  // The first one that has stickers, also when the chosen one was removed in the store.
  const selected =
    categories.find(({ id }) => id === chosenId) ??
    categories.find((category) => getShown(category).length > 0) ??
    categories[0];
  // Without the user's own list, only the way into the store is left.
  const hasFailed = !!customStickersError && selected?.id === OFFICIAL_STICKERS_CATEGORY_ID;
  // It stays when its last sticker is deleted.
  if (!isLoading && !hasFailed && selected && selected.id !== chosenId) setChosenId(selected.id);
  const isOwn = selected?.id === CUSTOM_STICKERS_CATEGORY_ID;
  const stickers = selected ? getShown(selected) : [];

  const pressTab = ({ id }: StickerCategory) => {
    if (id === OFFICIAL_STICKERS_CATEGORY_ID) {
      router.push('/more/sticker-manager');
      return;
    }
    if (id === CUSTOM_STICKERS_CATEGORY_ID) sensorTrack.click('chat_custom_emoji_click');
    setChosenId(id);
  };

  const pressAdd = () => {
    sensorTrack.click('add_custom_emoji_click');
    if (checkCanUploadMoreCustomStickers()) newSticker.open();
    else toast.error(t('您的表情包额度已达上限。'));
  };

  const height = Math.min(HEIGHT, useWindowDimensions().height * MOST_OF_WINDOW) + bottomInset;
  if (isLoading) {
    return (
      <View className="items-center justify-center" style={{ height }}>
        <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
      </View>
    );
  }
  return (
    <View className="pt-1.5" style={{ height }}>
      <StickerTabs categories={categories} selectedId={selected?.id} onPress={pressTab} />
      {hasFailed ? <ListStandIn isError onRetry={() => void refetchStickers()} /> : null}
      {selected && !hasFailed ? (
        <FlatList
          key={selected.id}
          className="mt-2 flex-1"
          data={fillRows(isOwn ? [ADD_BUTTON, ...stickers] : stickers)}
          numColumns={COLUMNS}
          keyExtractor={(item, index) => item?.id ?? `${index}`}
          columnWrapperStyle={{ gap: GAP, paddingHorizontal: GAP }}
          contentContainerStyle={{ gap: GAP, paddingBottom: bottomInset + GAP }}
          ListHeaderComponent={<StickerListHeader name={selected.name} author={selected.author} />}
          ListHeaderComponentStyle={{ marginBottom: -GAP }}
          renderItem={({ item }) =>
            !item ? (
              <View className="flex-1" />
            ) : item === ADD_BUTTON ? (
              <AddStickerCell onPress={pressAdd} />
            ) : (
              <StickerCell
                sticker={item}
                onPress={onSendSticker}
                onLongPress={isOwn ? deletion.ask : undefined}
              />
            )
          }
        />
      ) : null}
      <CustomStickerModal {...newSticker.sheet} />
      <SheetAbove isOpen={Boolean(deletion.question.modalType)} onClose={deletion.question.onClose}>
        <ConfirmModal {...deletion.question} />
      </SheetAbove>
    </View>
  );
}
