import { router, useIsFocused } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import {
  dequeuePhotosToUpload,
  discardPickedPhotos,
  setPhotosForPreviewScreen,
} from './pickedPhotos';
import { isPhotoTooLarge, uploadPhotos, type PhotoUploadResult } from './uploadPhotos';

const PHOTO_UPLOAD_TOAST = { id: 'checkImage' };

/** Why a photo cannot be used, with the translation key of the text for the user. */
const PHOTO_PROBLEM_TEXTS = {
  tooLarge: '图片太大啦，请选择更小的图片',
  unreadable: INVALID_IMAGE_TEXT,
};
type PhotoProblem = keyof typeof PHOTO_PROBLEM_TEXTS;

function showPhotoProblems(problems: PhotoProblem[]): void {
  for (const problem of problems) toast.error(i18n.t(PHOTO_PROBLEM_TEXTS[problem]));
}

interface PickedPhotos {
  /** The photos that can be uploaded. */
  uris: string[];
  /** Why some of the picked photos are missing in `uris`. */
  problems: PhotoProblem[];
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
  return { uris, problems: [...problems] };
}

interface PhotoUploadSummary {
  /** The URLs of the accepted photos. */
  urls: string[];
  /**
   * Why photos could not be uploaded, for example because a file is too large. Refusals by the
   * moderation are not included.
   */
  problems: PhotoProblem[];
}

const summarizeUploads = (uploads: PhotoUploadResult[]): PhotoUploadSummary => ({
  urls: uploads.flatMap((upload) => (upload.kind === 'accepted' ? [upload.url] : [])),
  problems: (['tooLarge', 'unreadable'] as const).filter((problem) =>
    uploads.some(({ kind }) => kind === problem),
  ),
});

/** Shows whether photos were added. If no photo was accepted, shows the reason. */
function showUploadResult({ urls, problems }: PhotoUploadSummary): void {
  if (urls.length > 0) {
    toast.success(i18n.t('切换成功'), PHOTO_UPLOAD_TOAST);
    showPhotoProblems(problems);
    return;
  }
  // If `problems` is empty, moderation has refused all photos.
  const text = problems[0] ? PHOTO_PROBLEM_TEXTS[problems[0]] : '图片包含敏感内容，请重新选择';
  toast.error(i18n.t(text), PHOTO_UPLOAD_TOAST);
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
    const summary = summarizeUploads(await uploadPhotos(uris));
    if (!isScreenOpen()) return [];
    showUploadResult(summary);
    return summary.urls;
  } catch (error) {
    if (!isScreenOpen()) return [];
    logger.warning('Failed to check role background images:', error);
    toast.error(i18n.t('图片上传失败，请重试'), PHOTO_UPLOAD_TOAST);
    return [];
  }
}

/**
 * Uploads the picked photos when the user returns from the photo picker. Returns a function that
 * checks whether an upload is in progress.
 */
function useUploadPickedPhotos(onUploaded: (urls: string[]) => void): () => boolean {
  const isUploading = useRef(false);
  const isOpen = useIsMounted();
  const isFocused = useIsFocused();

  const uploadPickedPhotos = useEffectEvent(async () => {
    const uris = dequeuePhotosToUpload();
    if (uris.length === 0) return;
    isUploading.current = true;
    try {
      const urls = await uploadPhotosWithToasts(uris, isOpen);
      if (urls.length > 0) onUploaded(urls);
    } finally {
      isUploading.current = false;
    }
  });

  useEffect(() => {
    // Discard photos that the user has picked on an earlier visit, because they may be for another
    // role. The next effect would upload them, so this effect must run first.
    discardPickedPhotos();
    return () => {
      if (isUploading.current) toast.dismiss(PHOTO_UPLOAD_TOAST.id);
    };
  }, []);
  useEffect(() => {
    if (isFocused) void uploadPickedPhotos();
  }, [isFocused]);
  return useCallback(() => isUploading.current, []);
}

/**
 * Adds backgrounds in three steps: the user picks photos in the album, crops them on the photo
 * picker's screen, and returns to this screen, which uploads them. Returns a function that starts
 * the first step, for up to `limit` photos. It never rejects.
 */
export function usePickBackgrounds(
  onUploaded: (urls: string[]) => void,
): (limit: number) => Promise<void> {
  const { t } = useTranslation();
  const isUploading = useUploadPickedPhotos(onUploaded);
  const beginPicking = useScreenTaskStarter();

  return async (limit) => {
    if (isUploading()) {
      toast(t('图片正在上传中，请耐心等待'), { id: 'roleBackgroundUploading' });
      return;
    }
    const { isStillCurrent } = beginPicking();
    try {
      const { uris, problems } = await pickUsablePhotos(limit);
      showPhotoProblems(problems);
      if (uris.length === 0 || !isStillCurrent()) return;
      setPhotosForPreviewScreen(uris);
      router.push('/chat/photo-picker');
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
