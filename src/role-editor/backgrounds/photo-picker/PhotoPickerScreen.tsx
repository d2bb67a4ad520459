import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { pickedPhotosAtom } from '@/core/state';
import { goBackOrToTabs, Navbar, useDisableSwipeBack, useLeaveGuard } from '@/ui/kit';
import { PhotoCropEditor } from '../../crop/PhotoCropEditor';
import { useScreenInput } from '../useScreenInput';
import { PhotoBar, type PickedPhoto } from './PhotoBar';
import { PhotoPager } from './PhotoPager';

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
  const input = useScreenInput(pickedPhotosAtom);
  return input ? <PhotosEditor {...input} /> : <EmptyPage />;
}

const EmptyPage = () => <View className="flex-1 bg-white dark:bg-background" />;

interface PhotosEditorProps {
  uris: string[];
  onSave: (uris: string[]) => void;
}

function PhotosEditor({ uris: pickedUris, onSave }: PhotosEditorProps) {
  const [{ photos, current }, setPhotos] = useState(() => createPickedPhotos(pickedUris));
  const showPhoto = (index: number) => setPhotos((now) => ({ ...now, current: index }));
  const isEmpty = photos.length === 0;
  useEffect(() => {
    if (isEmpty) goBackOrToTabs();
  }, [isEmpty]);
  const [isCropping, setIsCropping] = useState(false);

  const currentPhoto = photos[current];
  if (!currentPhoto) return <EmptyPage />;
  if (isCropping) {
    return (
      <CropPage
        uri={currentPhoto.uri}
        onClose={() => setIsCropping(false)}
        onCropped={(uri) => setPhotos((now) => replaceCurrentPhoto(now, uri))}
      />
    );
  }

  const uris = photos.map(({ uri }) => uri);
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
        onSave={() => {
          onSave(uris);
          goBackOrToTabs();
        }}
      />
    </View>
  );
}

interface CropPageProps {
  uri: string;
  onClose: () => void;
  onCropped: (uri: string) => void;
}

/** The crop editor for the visible photo. Going back closes only this editor. */
function CropPage({ uri, onClose, onCropped }: CropPageProps) {
  useLeaveGuard(true, onClose);
  // A drag from the edge of the screen must move the photo instead of going back.
  useDisableSwipeBack(true);
  return (
    <PhotoCropEditor
      uri={uri}
      onClose={onClose}
      onConfirm={(croppedUri) => {
        onCropped(croppedUri);
        onClose();
      }}
    />
  );
}
