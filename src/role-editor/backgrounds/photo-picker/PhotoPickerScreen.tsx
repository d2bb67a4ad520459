import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { atomStore, pickedPhotosAtom } from '@/core/state';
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
import { PhotoPager } from './PhotoPager';
import { PhotoThumbnail } from './PhotoThumbnail';

interface PickedPhoto {
  /** Identifies the photo. Cropping does not change this id. */
  id: string;
  uri: string;
}

interface PickedPhotos {
  photos: PickedPhoto[];
  /** The index of the visible photo. */
  current: number;
}

const createPickedPhotos = (uris: string[]): PickedPhotos => ({
  // Add the index to the id, because the user may have picked the same photo twice.
  photos: uris.map((uri, index) => ({ id: `${uri}-${index}`, uri })),
  current: 0,
});

/**
 * Removes a photo. If this photo was visible, the next photo becomes visible. If there is no next
 * photo, the previous photo becomes visible.
 */
function removePhoto({ photos, current }: PickedPhotos, id: string): PickedPhotos {
  const removedIndex = photos.findIndex((photo) => photo.id === id);
  const remaining = photos.filter((photo) => photo.id !== id);
  const next = removedIndex < current ? current - 1 : current;
  return { photos: remaining, current: Math.min(next, remaining.length - 1) };
}

const replaceCurrentPhoto = ({ photos, current }: PickedPhotos, uri: string): PickedPhotos => ({
  photos: photos.map((photo, index) => (index === current ? { ...photo, uri } : photo)),
  current,
});

/** The screen on which the user crops or removes picked photos before they are uploaded. */
export function PhotoPickerScreen() {
  // There are no photos if the screen was opened by its URL.
  const [picked] = useState(() => atomStore.get(pickedPhotosAtom));
  const [{ photos, current }, setPhotos] = useState(() => createPickedPhotos(picked?.uris ?? []));
  const showPhoto = (index: number) => setPhotos((now) => ({ ...now, current: index }));
  const isEmpty = photos.length === 0;
  useEffect(() => {
    if (isEmpty) goBackOrToTabs();
  }, [isEmpty]);

  const [isCropping, setIsCropping] = useState(false);
  const closeCropEditor = () => setIsCropping(false);
  // While the crop editor is open, going back closes only the editor.
  useLeaveGuard(isCropping, closeCropEditor);
  // While the crop editor is open, a drag from the edge of the screen must move the photo instead
  // of going back.
  useDisableSwipeBack(isCropping);

  const [barHeight, setBarHeight] = useState(0);
  useMoveToastsAboveBottomView(isCropping ? 0 : barHeight);

  const currentPhoto = photos[current];
  if (!currentPhoto) return <View className="flex-1 bg-white dark:bg-background" />;
  if (isCropping) {
    return (
      <PhotoCropEditor
        uri={currentPhoto.uri}
        onClose={closeCropEditor}
        onConfirm={(uri) => {
          setPhotos((now) => replaceCurrentPhoto(now, uri));
          closeCropEditor();
        }}
      />
    );
  }

  const uris = photos.map(({ uri }) => uri);
  const save = () => {
    picked?.onSave(uris);
    goBackOrToTabs();
  };
  return (
    <View className="flex-1 bg-white dark:bg-background">
      <Navbar transparent className="pb-0" title={`${current + 1}/${photos.length}`} />
      <PhotoPager uris={uris} current={current} onShow={showPhoto} />
      <PhotoBar
        photos={photos}
        current={current}
        onShow={showPhoto}
        onRemove={(id) => setPhotos((now) => removePhoto(now, id))}
        onCrop={() => setIsCropping(true)}
        onSave={save}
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
