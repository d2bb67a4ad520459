import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { toast } from '@/platform/toast';
import { uploadImageWithoutMetadata } from './copyImageWithoutMetadata';
import { deleteMessageImageCopy } from './imageCopies';
import type { MediaToTextConverterOptions, StoredMediaFile } from './types';

const IMAGE_REFUSED_TEXT = '图片包含敏感内容，请重新选择';

/**
 * Call this after removing a message whose image was refused by moderation. Deletes the copy of the
 * image, and shows a toast with the reason.
 */
export function deleteRefusedImageAndShowReason(messageId: string): void {
  void deleteMessageImageCopy(messageId);
  toast.error(i18n.t(IMAGE_REFUSED_TEXT));
}

/**
 * Uploads an image for moderation, and resolves to the uploaded file. If the image is refused,
 * removes the message or marks it as failed, and resolves to undefined.
 */
export async function moderateImageOfFailedMessage(
  { updateRecognitionMessage, removeLocalMessage }: MediaToTextConverterOptions,
  messageId: string,
  uri: string,
): Promise<StoredMediaFile | undefined> {
  await updateRecognitionMessage(messageId, { status: 'uploading', errorMsg: undefined });
  const { success: isApproved, file } = await uploadImageWithoutMetadata(uri, checkImage);
  if (isApproved) {
    await updateRecognitionMessage(messageId, { auditPending: false });
    return file;
  }
  if (removeLocalMessage) {
    removeLocalMessage(messageId);
    deleteRefusedImageAndShowReason(messageId);
  } else {
    const errorMsg = i18n.t(IMAGE_REFUSED_TEXT);
    await updateRecognitionMessage(messageId, { status: 'failed', errorMsg });
    toast.error(errorMsg);
  }
  return undefined;
}
