import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
import { atomStore, pickedPhotosAtom } from '@/core/state';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { isPhotoTooLarge, uploadPhotos, type PhotoUploadResult } from './uploadPhotos';

const PHOTO_UPLOAD_TOAST = { id: 'checkImage' };

/** Translation keys of the error messages, by the reason why a photo was not added. */
const PHOTO_PROBLEM_TEXTS = {
  failed: '图片上传失败，请重试',
  tooLarge: '图片太大啦，请选择更小的图片',
  unreadable: INVALID_IMAGE_TEXT,
};
type PhotoProblem = keyof typeof PHOTO_PROBLEM_TEXTS;

const ALL_PHOTO_PROBLEMS = Object.keys(PHOTO_PROBLEM_TEXTS) as PhotoProblem[];

function showPhotoProblems(problems: PhotoProblem[]): void {
  for (const problem of problems) toast.error(i18n.t(PHOTO_PROBLEM_TEXTS[problem]));
}

interface PickedPhotos {
  /** The photos that can be uploaded. */
  uris: string[];
  /** Why some of the picked photos are missing from `uris`. */
  problems: PhotoProblem[];
}

/** Lets the user pick photos. Rejects if the album cannot be opened. */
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
 * Shows whether photos were added, and why others were not. Does not mention photos that moderation
 * has refused, unless it has refused all of them.
 */
function showUploadResults(results: PhotoUploadResult[]): void {
  const problems = ALL_PHOTO_PROBLEMS.filter((problem) =>
    results.some(({ kind }) => kind === problem),
  );
  if (results.some(({ kind }) => kind === 'accepted')) {
    toast.success(i18n.t('切换成功'), PHOTO_UPLOAD_TOAST);
    showPhotoProblems(problems);
    return;
  }
  const text = problems[0] ? PHOTO_PROBLEM_TEXTS[problems[0]] : '图片包含敏感内容，请重新选择';
  toast.error(i18n.t(text), PHOTO_UPLOAD_TOAST);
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
  // During an upload, the screen may re-render with a new `onUploaded`, so call the latest version.
  const { addUploadedPhotos } = useStableCallbacks({ addUploadedPhotos: onUploaded });
  const beginPicking = useScreenTaskStarter();
  const isOpen = useIsMounted();
  const isUploading = useRef(false);
  useEffect(
    () => () => {
      // When this screen closes, clear the picked photos, because only this screen can upload them.
      atomStore.set(pickedPhotosAtom, null);
      if (isUploading.current) toast.dismiss(PHOTO_UPLOAD_TOAST.id);
    },
    [],
  );

  /** Never rejects. */
  const uploadAndAddPhotos = async (uris: string[]): Promise<void> => {
    isUploading.current = true;
    toast.loading(t('加载中...'), PHOTO_UPLOAD_TOAST);
    const results = await uploadPhotos(uris);
    isUploading.current = false;
    if (!isOpen()) return;
    showUploadResults(results);
    const urls = results.flatMap((result) => (result.kind === 'accepted' ? [result.url] : []));
    if (urls.length > 0) addUploadedPhotos(urls);
  };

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
      atomStore.set(pickedPhotosAtom, {
        uris,
        onSave: (photos) => {
          // The browser's forward button must not show the photos again.
          atomStore.set(pickedPhotosAtom, null);
          void uploadAndAddPhotos(photos);
        },
      });
      router.push('/chat/photo-picker');
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
