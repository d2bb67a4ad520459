import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { isReadableImage } from '@/core/media';
import { atomStore, pickedPhotosAtom } from '@/core/state';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { showPhotoProblems, type PhotoProblem } from './photoProblems';
import { isPhotoTooLarge } from './uploadPhotos';
import { usePhotoUpload } from './usePhotoUpload';

interface PickedPhotos {
  /** The photos that can be uploaded. */
  uris: string[];
  /** Why some of the picked photos are missing from `uris`. */
  problems: PhotoProblem[];
}

/**
 * Lets the user pick photos. Leaves out photos that are too large or unreadable, and returns the
 * reasons in `problems`. Rejects if the album cannot be opened.
 */
async function pickUsablePhotos(limit: number): Promise<PickedPhotos> {
  const photos = await pickImages({ limit });
  const uris: string[] = [];
  const problems = new Set<PhotoProblem>();
  for (const photo of photos) {
    if (!photo.uri) continue;
    const isLarge = await isPhotoTooLarge(photo);
    if (isLarge) {
      problems.add('tooLarge');
      continue;
    }
    const isReadable = await isReadableImage(photo.uri);
    if (isReadable) uris.push(photo.uri);
    else problems.add('unreadable');
  }
  return { uris, problems: [...problems] };
}

/**
 * Returns a function that lets the user pick up to `limit` photos, and never rejects. The user then
 * crops the photos on another screen, and this hook uploads them.
 */
export function usePickBackgrounds(
  onUploaded: (urls: string[]) => void,
): (limit: number) => Promise<void> {
  const { t } = useTranslation();
  const beginPicking = useScreenTaskStarter();
  const { upload, isUploading } = usePhotoUpload(onUploaded);

  return async (limit) => {
    if (isUploading) {
      toast(t('图片正在上传中，请耐心等待'), { id: 'roleBackgroundUploading' });
      return;
    }
    const { isStillCurrent } = beginPicking();
    try {
      const { uris, problems } = await pickUsablePhotos(limit);
      showPhotoProblems(problems);
      if (uris.length === 0 || !isStillCurrent()) return;
      atomStore.set(pickedPhotosAtom, { uris, onSave: (photos) => void upload(photos) });
      router.push('/chat/photo-picker');
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
