import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { pickedPhotosAtom, store } from '@/core/state';
import { PillButton } from '@/ui/crop/PillButton';
import {
  Button,
  goBackOrToTabs,
  Navbar,
  useLeaveGuard,
  useNoSwipeBack,
  useToastFoot,
} from '@/ui/kit';
import { PhotoCropEditor } from '../../crop/PhotoCropEditor';
import { PhotoPager } from './PhotoPager';
import { PhotoThumbnail } from './PhotoThumbnail';
import { usePickedPhotos } from './usePickedPhotos';

/** Looks through the photos that were just picked, crops some, and hands them back. */
export function PhotoPickerScreen() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { photos, current, show, remove, replaceCurrent } = usePickedPhotos();
  const [isCropping, setIsCropping] = useState(false);
  const endCrop = () => setIsCropping(false);
  // Any way back leads out of the crop editor first.
  useLeaveGuard(isCropping, endCrop);
  // Whoever moves a picture from the edge of the screen does not mean to go back.
  useNoSwipeBack(isCropping);

  const [barHeight, setBarHeight] = useState(0);
  useToastFoot(isCropping ? 0 : barHeight);

  const isLeaving = useRef(false);
  const leaveWith = (uris: string[]) => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    store.set(pickedPhotosAtom, uris.length > 0 ? { status: 'done', uris } : null);
    goBackOrToTabs();
  };
  const isEmpty = photos.length === 0;
  useEffect(() => {
    if (!isEmpty) return;
    store.set(pickedPhotosAtom, null);
    goBackOrToTabs();
  }, [isEmpty]);

  const shown = photos[current];
  if (!shown) return <View className="flex-1 bg-white dark:bg-background" />;
  if (isCropping) {
    return (
      <PhotoCropEditor
        uri={shown.uri}
        onClose={endCrop}
        onConfirm={(uri) => {
          replaceCurrent(uri);
          endCrop();
        }}
      />
    );
  }

  const uris = photos.map(({ uri }) => uri);
  return (
    <View className="flex-1 bg-white dark:bg-background">
      <Navbar
        transparent
        className="pb-0"
        title={`${current + 1}/${photos.length}`}
        onPressBack={() => leaveWith([])}
      />
      <PhotoPager uris={uris} current={current} onShow={show} />
      <View
        className="border-t border-text/10 bg-surface"
        onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}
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
              onPress={() => show(index)}
              onRemove={() => remove(id)}
            />
          ))}
        </ScrollView>
        <View className="flex-row items-center justify-between px-4">
          <Button
            text={t('剪裁')}
            className="h-11 min-w-11 px-2"
            textClassName="text-[16px] text-text"
            onPress={() => setIsCropping(true)}
          />
          <PillButton text={t('保存')} isBusy={false} onPress={() => leaveWith(uris)} />
        </View>
      </View>
    </View>
  );
}
