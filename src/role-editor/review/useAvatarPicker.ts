import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { pickImages, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { runAfterModalCloses } from '@/ui/kit';

/**
 * Lets the user pick a photo from the album and crop it. `onPicked` receives the cropped photo.
 * Pass `cropModal` to `AvatarCropModal`.
 */
export function useAvatarPicker(onPicked: (uri: MetadataFreeImageUri) => void) {
  const { t } = useTranslation();
  /** The picked photo while the user crops it. */
  const [avatarCropUri, setAvatarCropUri] = useState<string | null>(null);

  const openAvatarAlbum = async (): Promise<void> => {
    try {
      const [photo] = await pickImages();
      if (photo?.uri) setAvatarCropUri(photo.uri);
    } catch (error) {
      logger.error('select role avatar error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };

  return {
    openAvatarAlbum,
    cropModal: {
      uri: avatarCropUri,
      onBackToAlbum: () => {
        runAfterModalCloses(() => void openAvatarAlbum());
        setAvatarCropUri(null);
      },
      onEscape: () => setAvatarCropUri(null),
      onConfirm: (uri: MetadataFreeImageUri) => {
        setAvatarCropUri(null);
        onPicked(uri);
      },
    },
  };
}
