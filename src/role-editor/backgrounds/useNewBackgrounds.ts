import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
import { pickedPhotosAtom, store } from '@/core/state';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { isPhotoTooLarge, uploadPhotos } from './uploadPhotos';

const UPLOAD_TOAST = { id: 'checkImage' };

const TOO_LARGE_TEXT = '图片太大啦，请选择更小的图片';

/**
 * Adds backgrounds in three steps: the user picks photos in the album, crops them on the photo
 * picker's screen, and returns to this screen, which uploads them. Returns a function that starts
 * the first step, for up to `limit` photos. It never rejects.
 */
export function useNewBackgrounds(
  onUploaded: (urls: string[]) => void,
): (limit: number) => Promise<void> {
  const { t } = useTranslation();
  const isUploading = useRef(false);
  const isOpen = useIsMounted();
  const beginPicking = useScreenTask();

  useEffect(() => {
    // Delete photos that are left over from an earlier visit, because they may belong to another
    // role.
    store.set(pickedPhotosAtom, null);
    return () => {
      if (isUploading.current) toast.dismiss(UPLOAD_TOAST.id);
    };
  }, []);

  /**
   * Uploads photos, and passes the accepted photos to `onUploaded`. Never rejects: shows toasts
   * about photos that were not accepted.
   */
  const upload = async (uris: string[]): Promise<void> => {
    toast.loading(t('加载中...'), UPLOAD_TOAST);
    try {
      const uploads = await uploadPhotos(uris);
      if (!isOpen()) return;
      const urls = uploads.flatMap((photo) => (photo.kind === 'accepted' ? [photo.url] : []));
      const problems: string[] = [];
      if (uploads.some(({ kind }) => kind === 'tooLarge')) problems.push(t(TOO_LARGE_TEXT));
      if (uploads.some(({ kind }) => kind === 'unreadable')) problems.push(t(INVALID_IMAGE_TEXT));
      if (urls.length === 0) {
        toast.error(problems[0] ?? t('图片包含敏感内容，请重新选择'), UPLOAD_TOAST);
        return;
      }
      toast.success(t('切换成功'), UPLOAD_TOAST);
      problems.forEach((problem) => toast.error(problem));
      onUploaded(urls);
    } catch (error) {
      if (!isOpen()) return;
      logger.warning('Failed to check role background images:', error);
      toast.error(t('图片上传失败，请重试'), UPLOAD_TOAST);
    }
  };

  const uploadCroppedPhotos = useEffectEvent(async () => {
    const photos = store.get(pickedPhotosAtom);
    if (photos?.status !== 'done' || photos.uris.length === 0) return;
    store.set(pickedPhotosAtom, null);
    isUploading.current = true;
    try {
      await upload(photos.uris);
    } finally {
      isUploading.current = false;
    }
  });
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) void uploadCroppedPhotos();
  }, [isFocused]);

  /**
   * Lets the user pick photos. Resolves to the photos that can be uploaded, and shows toasts about
   * all others. Rejects if the album cannot be opened.
   */
  const pickUsablePhotos = async (limit: number): Promise<string[]> => {
    const photos = await pickImages({ limit: Math.max(1, limit) });
    const uris: string[] = [];
    const problems = new Set<string>();
    for (const photo of photos) {
      if (!photo.uri) continue;
      const isLarge = await isPhotoTooLarge(photo);
      if (isLarge) {
        problems.add(TOO_LARGE_TEXT);
        continue;
      }
      const isReadable = await isReadableImage(photo.uri);
      if (isReadable) uris.push(photo.uri);
      else problems.add(INVALID_IMAGE_TEXT);
    }
    problems.forEach((problem) => toast.error(t(problem)));
    return uris;
  };

  return async (limit) => {
    if (isUploading.current) {
      toast(t('图片正在上传中，请耐心等待'), { id: 'roleBackgroundUploading' });
      return;
    }
    const { isStillCurrent } = beginPicking();
    try {
      const uris = await pickUsablePhotos(limit);
      if (uris.length === 0 || !isStillCurrent()) return;
      store.set(pickedPhotosAtom, { status: 'preview', uris });
      router.push('/chat/photo-picker');
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
