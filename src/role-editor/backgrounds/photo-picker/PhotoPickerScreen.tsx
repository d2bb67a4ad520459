import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PillButton } from '@/ui/crop/PillButton';
import {
  Button,
  goBackOrToTabs,
  Navbar,
  useDisableSwipeBack,
  useLeaveGuard,
  useMoveToastsAboveBottomView,
} from '@/ui/kit';
import { PhotoCropEditor } from '../../crop/PhotoCropEditor';
import { getPhotosForPreviewScreen, queuePhotosToUpload } from '../pickedPhotos';
import { PhotoPager } from './PhotoPager';
import { PhotoThumbnail } from './PhotoThumbnail';

interface PickedPhoto {
  /** Identifies the photo. Cropping does not change this id. */
  id: string;
  uri: string;
}

/**
 * Reads the photos that the user has just picked. The index makes each id unique, even if the user
 * has picked the same photo twice.
 */
const readPickedPhotos = (): PickedPhoto[] =>
  getPhotosForPreviewScreen().map((uri, index) => ({ id: `${uri}-${index}`, uri }));

/**
 * Holds the picked photos while the user crops or removes them. `current` is the index of the
 * visible photo.
 */
function usePickedPhotos() {
  const [photos, setPhotos] = useState(readPickedPhotos);
  const [selectedIndex, setSelectedIndex] = useState(0);
  // If the photo at the end of the list was removed, show the photo before it.
  const current = Math.max(0, Math.min(selectedIndex, photos.length - 1));

  return {
    photos,
    current,
    show: setSelectedIndex,
    remove: (id: string) => setPhotos(photos.filter((photo) => photo.id !== id)),
    replaceCurrent: (uri: string) =>
      setPhotos(photos.map((photo, index) => (index === current ? { ...photo, uri } : photo))),
  };
}

/**
 * Shows the photos that the user has just picked, to crop or remove them before they are uploaded.
 */
export function PhotoPickerScreen() {
  const { photos, current, show, remove, replaceCurrent } = usePickedPhotos();
  const [isCropping, setIsCropping] = useState(false);
  const closeCropEditor = () => setIsCropping(false);
  // While the crop editor is open, going back closes only the editor.
  useLeaveGuard(isCropping, closeCropEditor);
  // While the crop editor is open, a drag from the edge of the screen must move the photo instead
  // of going back.
  useDisableSwipeBack(isCropping);

  const [barHeight, setBarHeight] = useState(0);
  useMoveToastsAboveBottomView(isCropping ? 0 : barHeight);

  const isLeaving = useRef(false);
  /** Returns to the screen with the role's backgrounds, which then uploads these photos. */
  const closeWithPhotos = (uris: string[]) => {
    // Ignore a second press while the screen is closing.
    if (isLeaving.current) return;
    isLeaving.current = true;
    queuePhotosToUpload(uris);
    goBackOrToTabs();
  };
  // Close the screen when the user has removed the last photo, or if there were no photos.
  const closeWithoutPhotos = useEffectEvent(() => closeWithPhotos([]));
  const isEmpty = photos.length === 0;
  useEffect(() => {
    if (isEmpty) closeWithoutPhotos();
  }, [isEmpty]);

  const currentPhoto = photos[current];
  if (!currentPhoto) return <View className="flex-1 bg-white dark:bg-background" />;
  if (isCropping) {
    return (
      <PhotoCropEditor
        uri={currentPhoto.uri}
        onClose={closeCropEditor}
        onConfirm={(uri) => {
          replaceCurrent(uri);
          closeCropEditor();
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
        onPressBack={() => closeWithPhotos([])}
      />
      <PhotoPager uris={uris} current={current} onShow={show} />
      <PhotoBar
        photos={photos}
        current={current}
        onShow={show}
        onRemove={remove}
        onCrop={() => setIsCropping(true)}
        onSave={() => closeWithPhotos(uris)}
        onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}
      />
    </View>
  );
}

interface PhotoBarProps {
  photos: PickedPhoto[];
  current: number;
  onShow: (index: number) => void;
  onRemove: (id: string) => void;
  onCrop: () => void;
  onSave: () => void;
  onLayout: ViewProps['onLayout'];
}

/** The thumbnails of all photos, and buttons to crop the visible photo and to save all photos. */
function PhotoBar({ photos, current, onShow, onRemove, onCrop, onSave, onLayout }: PhotoBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      className="border-t border-text/10 bg-surface"
      onLayout={onLayout}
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
