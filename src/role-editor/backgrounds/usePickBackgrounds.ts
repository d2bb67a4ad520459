import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
import { pickedPhotosAtom, store } from '@/core/state';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { isPhotoTooLarge, uploadPhotos } from './uploadPhotos';

const PHOTO_UPLOAD_TOAST = { id: 'checkImage' };

/** Why a photo cannot be used, with the translation key of the text for the user. */
const PHOTO_PROBLEMS = {
  tooLarge: '图片太大啦，请选择更小的图片',
  unreadable: INVALID_IMAGE_TEXT,
};
type PhotoProblem = keyof typeof PHOTO_PROBLEMS;

function showPhotoProblems(problems: Iterable<PhotoProblem>): void {
  for (const problem of problems) toast.error(i18n.t(PHOTO_PROBLEMS[problem]));
}

interface PickedPhotos {
  /** The photos that can be uploaded. */
  uris: string[];
  /** Why some of the picked photos are missing in `uris`. */
  problems: Set<PhotoProblem>;
}

/** Lets the user pick photos. Rejects if the album cannot be opened. */
async function pickUsablePhotos(limit: number): Promise<PickedPhotos> {
  const photos = await pickImages({ limit: Math.max(1, limit) });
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
  return { uris, problems };
}

/**
 * Uploads photos, and shows toasts about the result. Resolves to the URLs of the accepted photos.
 * Never rejects: after a failure, or if the screen has closed, resolves to an empty list.
 */
async function uploadPhotosWithToasts(
  uris: string[],
  isScreenOpen: () => boolean,
): Promise<string[]> {
  toast.loading(i18n.t('加载中...'), PHOTO_UPLOAD_TOAST);
  try {
    const uploads = await uploadPhotos(uris);
    if (!isScreenOpen()) return [];
    const urls = uploads.flatMap((photo) => (photo.kind === 'accepted' ? [photo.url] : []));
    const problems = (['tooLarge', 'unreadable'] as const).filter((problem) =>
      uploads.some(({ kind }) => kind === problem),
    );
    // If no photo was accepted, show the reason. If `problems` is empty, the moderation has refused
    // all photos.
    if (urls.length === 0) {
      const text = problems[0] ? PHOTO_PROBLEMS[problems[0]] : '图片包含敏感内容，请重新选择';
      toast.error(i18n.t(text), PHOTO_UPLOAD_TOAST);
      return [];
    }
    toast.success(i18n.t('切换成功'), PHOTO_UPLOAD_TOAST);
    showPhotoProblems(problems);
    return urls;
  } catch (error) {
    if (!isScreenOpen()) return [];
    logger.warning('Failed to check role background images:', error);
    toast.error(i18n.t('图片上传失败，请重试'), PHOTO_UPLOAD_TOAST);
    return [];
  }
}

/**
 * Adds backgrounds in three steps: the user picks photos in the album, crops them on the photo
 * picker's screen, and returns to this screen, which uploads them. Between the steps, the photos
 * are in `pickedPhotosAtom`. Returns a function that starts the first step, for up to `limit`
 * photos. It never rejects.
 */
export function usePickBackgrounds(
  onUploaded: (urls: string[]) => void,
): (limit: number) => Promise<void> {
  const { t } = useTranslation();
  const isUploading = useRef(false);
  const isOpen = useIsMounted();
  const isFocused = useIsFocused();
  const beginPicking = useScreenTaskStarter();

  const uploadPickedPhotos = useEffectEvent(async () => {
    const photos = store.get(pickedPhotosAtom);
    if (photos?.status !== 'done' || photos.uris.length === 0) return;
    store.set(pickedPhotosAtom, null);
    isUploading.current = true;
    try {
      const urls = await uploadPhotosWithToasts(photos.uris, isOpen);
      if (urls.length > 0) onUploaded(urls);
    } finally {
      isUploading.current = false;
    }
  });
  const hasOpened = useRef(false);
  useEffect(() => {
    if (!hasOpened.current) {
      hasOpened.current = true;
      // Delete photos that are left over from an earlier visit, because they may belong to another
      // role.
      store.set(pickedPhotosAtom, null);
    } else if (isFocused) {
      void uploadPickedPhotos();
    }
  }, [isFocused]);

  useEffect(
    () => () => {
      if (isUploading.current) toast.dismiss(PHOTO_UPLOAD_TOAST.id);
    },
    [],
  );

  return async (limit) => {
    if (isUploading.current) {
      toast(t('图片正在上传中，请耐心等待'), { id: 'roleBackgroundUploading' });
      return;
    }
    const { isStillCurrent } = beginPicking();
    try {
      const { uris, problems } = await pickUsablePhotos(limit);
      showPhotoProblems(problems);
      if (uris.length === 0 || !isStillCurrent()) return;
      store.set(pickedPhotosAtom, { status: 'preview', uris });
      router.push('/chat/photo-picker');
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
