import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT } from '@/core/media';
import { toast } from '@/platform/toast';

/** Translation keys of the error messages, by the reason why a photo was not added. */
export const PHOTO_PROBLEM_TEXTS = {
  failed: '图片上传失败，请重试',
  tooLarge: '图片太大啦，请选择更小的图片',
  unreadable: INVALID_IMAGE_TEXT,
};

export type PhotoProblem = keyof typeof PHOTO_PROBLEM_TEXTS;

export function showPhotoProblems(problems: PhotoProblem[]): void {
  for (const problem of problems) toast.error(i18n.t(PHOTO_PROBLEM_TEXTS[problem]));
}
