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
import { ConfirmModal, ThemedActivityIndicator, useColumnWidth } from '@/ui/kit';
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

interface StickerPickerProps {
  onSendSticker: (sticker: StickerItem) => void;
  /** Under the last stickers. */
  bottomInset?: number;
}

/** The panel from which the user sends stickers, and makes and deletes own ones. */
export function StickerPicker({ onSendSticker, bottomInset = 0 }: StickerPickerProps) {
  const { t } = useTranslation();
  const side = (useColumnWidth() - (COLUMNS + 1) * GAP) / COLUMNS;
  const {
    shouldShowStickerCategories: categories,
    isLoading,
    checkCanUploadMoreCustomStickers,
  } = useRemoteStickers();
  const [chosenId, setChosenId] = useState<string>();
  const newSticker = useNewSticker();
  const deletion = useStickerDeletion();

  // A category that was removed in the store gives way to the first one.
  const selected = categories.find(({ id }) => id === chosenId) ?? categories[0];
  const isOwn = selected?.id === CUSTOM_STICKERS_CATEGORY_ID;
  const stickers = (selected?.stickers ?? []).filter(
    ({ source }) => source !== OFFICIAL_STICKERS_CATEGORY_SOURCE,
  );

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
      {selected ? (
        <FlatList
          key={selected.id}
          className="mt-2 flex-1"
          data={isOwn ? [ADD_BUTTON, ...stickers] : stickers}
          numColumns={COLUMNS}
          keyExtractor={({ id }) => id}
          columnWrapperStyle={{ gap: GAP, paddingHorizontal: GAP }}
          contentContainerStyle={{ gap: GAP, paddingBottom: bottomInset + GAP }}
          ListHeaderComponent={<StickerListHeader name={selected.name} author={selected.author} />}
          ListHeaderComponentStyle={{ marginBottom: -GAP }}
          renderItem={({ item }) =>
            item === ADD_BUTTON ? (
              <AddStickerCell side={side} onPress={pressAdd} />
            ) : (
              <StickerCell
                sticker={item}
                side={side}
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
