/*
 * Shows the strip of thumbnails with the crop and save buttons below it. The parent owns the
 * photos and the current index, and each action goes back to it through a callback. The only local
 * state is the bar's measured height, which is passed on so that toasts appear above the bar.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PillButton } from '@/ui/crop/PillButton';
import { Button, useMoveToastsAboveBottomView } from '@/ui/kit';
import { PhotoThumbnail } from './PhotoThumbnail';

export interface PickedPhoto {
  /** Identifies the photo. Cropping does not change this id. */
  id: string;
  /**
   * Cropping replaces this value, so it cannot serve as the key of a thumbnail. It may also occur
   * twice in the list.
   */
  uri: string;
}

interface PhotoBarProps {
  photos: PickedPhoto[];
  /**
   * The index in `photos` of the visible photo, which is the one that `onCrop` applies to.
   */
  current: number;
  onShow: (index: number) => void;
  /**
   * Takes the id, whereas `onShow` takes an index. An id still means the same photo after others
   * have been removed and the indexes have shifted.
   */
  onRemove: (id: string) => void;
  onCrop: () => void;
  onSave: () => void;
}

/** The thumbnails of all photos, and buttons to crop the visible photo and to save all photos. */
export function PhotoBar({ photos, current, onShow, onRemove, onCrop, onSave }: PhotoBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  // Stays 0 until the first layout. `onLayout` then updates it whenever the bar's height changes,
  // including the padding for the safe area.
  const [height, setHeight] = useState(0);
  useMoveToastsAboveBottomView(height);
  return (
    <View
      className="border-t border-text/10 bg-surface"
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={{ paddingBottom: Math.max(bottom, 12) }}
    >
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        className="grow-0"
        contentContainerClassName="gap-2 px-4 py-3"
      >
        {photos.map(({ id, uri }, index) => (
          <PhotoThumbnail
            key={id}
            uri={uri}
            index={index}
            count={photos.length}
            isCurrent={index === current}
            onPress={() => onShow(index)}
            onRemove={() => onRemove(id)}
          />
        ))}
      </ScrollView>
      <View className="flex-row items-center justify-between px-4">
        <Button
          text={t('剪裁')}
          className="h-11 min-w-11 px-2"
          textClassName="text-[16px] text-text"
          onPress={onCrop}
        />
        <PillButton text={t('保存')} isBusy={false} onPress={onSave} />
      </View>
    </View>
  );
}
