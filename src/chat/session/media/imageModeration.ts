import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { toast } from '@/platform/toast';
import { uploadImageWithoutMetadata } from './copyImageWithoutMetadata';
import { deleteMessageImageCopy } from './imageCopies';
import type { MediaToTextConverterOptions, StoredMediaFile } from './types';

const IMAGE_REFUSED_TEXT = '图片包含敏感内容，请重新选择';

/** Removes a message after moderation has refused its image, and tells the user why. */
export function removeUnsafeImageMessage(
  messageId: string,
  removeMessage: (messageId: string) => void,
): void {
  removeMessage(messageId);
  void deleteMessageImageCopy(messageId);
  toast.error(i18n.t(IMAGE_REFUSED_TEXT));
}

/**
 * Uploads the image of a failed message for moderation. Resolves to the uploaded file, so that the
 * image is not uploaded twice. Resolves to undefined if moderation has refused the image. The user
 * has then seen a toast. In a 1:1 chat, the message is removed. In a group, it is marked as failed.
 */
export async function moderateImageOfFailedMessage(
  { updateRecognitionMessage: updateMessage, removeLocalMessage }: MediaToTextConverterOptions,
  messageId: string,
  uri: string,
): Promise<StoredMediaFile | undefined> {
  await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
  const { success: isApproved, file } = await uploadImageWithoutMetadata(uri, checkImage);
  if (isApproved) {
    await updateMessage(messageId, { auditPending: false });
    return file;
  }
  if (removeLocalMessage) {
    removeUnsafeImageMessage(messageId, removeLocalMessage);
  } else {
    const errorMsg = i18n.t(IMAGE_REFUSED_TEXT);
    await updateMessage(messageId, { status: 'failed', errorMsg });
    toast.error(errorMsg);
  }
  return undefined;
}
