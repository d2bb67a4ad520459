import { pickImages, releaseImage, type CroppedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { i18n } from '../i18n';
import { redrawPhoto } from '../media';
import { checkImage } from '../uploads';

const TOAST = { id: 'checkImage' };

/**
 * Lets the user pick a picture and answers the address of its checked upload: null when it was
 * refused, nothing when none was picked. When it rejects, the caller puts an error in the place
 * of the toast "checkImage".
 */
export async function pickImg({ aspect }: { aspect?: [number, number] } = {}): Promise<
  string | null | undefined
> {
  const [picture] = await pickImages({ aspect, crop: !isIos, quality: isIos ? 0 : 0.4 });
  if (!picture) return undefined;

  toast.loading(i18n.t('加载中...'), TOAST);
  let photo: CroppedImage;
  try {
    photo = await redrawPhoto(picture.uri);
  } catch {
    toast.error(i18n.t('这个文件不是可用的图片，请重新选择'), TOAST);
    return null;
  }
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    if (success) toast.success(i18n.t('切换成功'), TOAST);
    else toast.error(i18n.t('图片包含敏感内容，请重新选择'), TOAST);
    return success ? imageUrl : null;
  } finally {
    releaseImage(photo.uri);
  }
}
