import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT, canAiReadImage, isReadableImage } from '@/core/media';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';

const SIZE_LIMIT_BYTES = 20 * 1024 * 1024;

type ImageFile = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;

/**
 * Checks the format, size and content of an image. Resolves to whether the AI can read the image. If
 * not, shows the user the reason. Never rejects.
 */
export async function checkImageForAi(image: ImageFile): Promise<boolean> {
  if (!canAiReadImage(image)) {
    showAlert(i18n.t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
    return false;
  }
  if (image.fileSize && image.fileSize >= SIZE_LIMIT_BYTES) {
    showAlert(i18n.t('图片太大啦，请选择更小的图片'));
    return false;
  }
  const signal = getSessionSignal();
  // The extension and the MIME type may be wrong, so also check the content of the file.
  const isImage = await isReadableImage(image.uri);
  if (signal.aborted) return false;
  if (!isImage) toast.error(i18n.t(INVALID_IMAGE_TEXT));
  return isImage;
}

/** Opens the photo picker. Resolves to undefined if the user picks no image. */
async function pickImageForChat(chatId: string): Promise<ImageFile | undefined> {
  // Store which chat the image is for, since Android may close the app while the picker is open.
  // After the restart, `openChatForPhotoPickedBeforeRestart` reads this value.
  SyncStorage.trySetItem(STORAGE_KEYS.PHOTO_CHAT, chatId);
  try {
    const [image] = await pickImages();
    return image;
  } finally {
    SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  }
}

/**
 * Resolves to the URI of the image, or to undefined if the user picks no image or the AI cannot
 * read the image. Shows errors to the user, and never rejects.
 */
export async function chooseImage(chatId: string): Promise<string | undefined> {
  const signal = getSessionSignal();
  let image: ImageFile | undefined;
  try {
    image = await pickImageForChat(chatId);
  } catch (error) {
    logger.error('Error picking image:', error);
    if (!signal.aborted) toast.error(i18n.t('图片处理失败，请重试'));
  }
  if (!image || signal.aborted) return undefined;
  const isReadable = await checkImageForAi(image);
  return isReadable ? image.uri : undefined;
}
