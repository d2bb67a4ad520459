import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { PHOTO_PROBLEM_TEXTS, showPhotoProblems, type PhotoProblem } from './photoProblems';
import { uploadPhotos, type PhotoUploadResult } from './uploadPhotos';

const PHOTO_UPLOAD_TOAST = { id: 'checkImage' };

const ALL_PHOTO_PROBLEMS = Object.keys(PHOTO_PROBLEM_TEXTS) as PhotoProblem[];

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
 * Returns `upload`, which uploads photos, and shows the progress and the result in a toast. It never
 * rejects. If the component unmounts, the result is ignored.
 */
export function usePhotoUpload(onUploaded: (urls: string[]) => void) {
  // During an upload, the component may re-render with a new `onUploaded`, so call the latest one.
  const callbacks = useStableCallbacks({ onUploaded });
  const isMounted = useIsMounted();
  const { isBusy: isUploading, run } = useExclusiveTask();
  useRunOnUnmount(() => {
    if (isUploading) toast.dismiss(PHOTO_UPLOAD_TOAST.id);
  });

  const upload = (uris: string[]): Promise<void> =>
    run(async () => {
      toast.loading(i18n.t('加载中...'), PHOTO_UPLOAD_TOAST);
      const results = await uploadPhotos(uris);
      if (!isMounted()) return;
      showUploadResults(results);
      const urls = results.flatMap((result) => (result.kind === 'accepted' ? [result.url] : []));
      if (urls.length > 0) callbacks.onUploaded(urls);
    });

  return { upload, isUploading };
}
