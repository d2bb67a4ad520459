import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { isAllowedUnderstandImage, isPicture, NOT_A_PICTURE } from '@/core/media';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';

const TOO_LARGE_BYTES = 20 * 1024 * 1024;

type Choice = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;

/** Hands on a picture that a role can look at, and says what is wrong with another one. */
export async function takePicture(
  choose: () => Promise<Choice | undefined>,
  onChosen: (uri: string) => void,
): Promise<void> {
  const signal = getSessionSignal();
  try {
    const picture = await choose();
    if (!picture || signal.aborted) return;
    if (!isAllowedUnderstandImage(picture)) {
      showAlert(i18n.t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
    } else if (picture.fileSize && picture.fileSize >= TOO_LARGE_BYTES) {
      showAlert(i18n.t('图片太大啦，请选择更小的图片'));
    } else if (!(await isPicture(picture.uri))) {
      toast.error(i18n.t(NOT_A_PICTURE));
    } else {
      onChosen(picture.uri);
    }
  } catch (error) {
    logger.error('Error picking image:', error);
    if (!signal.aborted) toast.error(i18n.t('图片处理失败，请重试'));
  }
}

/** Lets the user choose a picture for a chat. */
export const choosePicture = (chatId: string, onChosen: (uri: string) => void): Promise<void> =>
  takePicture(async () => {
    // The system may end the app meanwhile.
    SyncStorage.note(STORAGE_KEYS.PHOTO_CHAT, chatId);
    const [picture] = await pickImages().finally(() =>
      SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT),
    );
    return picture;
  }, onChosen);
