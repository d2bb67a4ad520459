import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { INVALID_IMAGE_TEXT, isAllowedUnderstandImage, isReadableImage } from '@/core/media';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';

/** The size limit of image files. Larger images are refused. */
const SIZE_LIMIT_BYTES = 20 * 1024 * 1024;

type ImageFile = Pick<PickedImage, 'uri' | 'mimeType' | 'fileSize'>;

/**
 * Lets the user pick an image with `pick`, and checks its format and size. Resolves to the URI, or
 * to undefined if there is no image to send. Shows errors to the user. Never rejects.
 */
export async function pickReadableImage(
  pick: () => Promise<ImageFile | undefined>,
): Promise<string | undefined> {
  const signal = getSessionSignal();
  try {
    const image = await pick();
    if (!image || signal.aborted) return undefined;
    if (!isAllowedUnderstandImage(image)) {
      showAlert(i18n.t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
      return undefined;
    }
    if (image.fileSize && image.fileSize >= SIZE_LIMIT_BYTES) {
      showAlert(i18n.t('图片太大啦，请选择更小的图片'));
      return undefined;
    }
    // The extension and the MIME type may be wrong, so also check the content of the file.
    const isImage = await isReadableImage(image.uri);
    if (signal.aborted) return undefined;
    if (isImage) return image.uri;
    toast.error(i18n.t(INVALID_IMAGE_TEXT));
  } catch (error) {
    logger.error('Error picking image:', error);
    if (!signal.aborted) toast.error(i18n.t('图片处理失败，请重试'));
  }
  return undefined;
}

async function pickImageForChat(chatId: string): Promise<ImageFile | undefined> {
  // Store which chat the image is for, since Android may close the app while the album is open.
  // After the restart, `openChatOfLatePhoto` reads this value.
  SyncStorage.note(STORAGE_KEYS.PHOTO_CHAT, chatId);
  try {
    const [image] = await pickImages();
    return image;
  } finally {
    SyncStorage.removeItem(STORAGE_KEYS.PHOTO_CHAT);
  }
}

/** Lets the user pick an image to send in a chat. Calls `onChosen` if the AI can read the image. */
export async function chooseImage(chatId: string, onChosen: (uri: string) => void): Promise<void> {
  const uri = await pickReadableImage(() => pickImageForChat(chatId));
  if (uri) onChosen(uri);
}
