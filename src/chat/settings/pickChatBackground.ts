import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { IMAGE_UPLOAD_TOAST_OPTIONS, pickImageOrShowError } from '@/core/moderation';
import { toast } from '@/platform/toast';

/**
 * Lets the user choose a background image for a chat. The upload continues if the user leaves the
 * screen. If the user chooses another image during the upload, only the newer image is used.
 */
export async function pickChatBackground(
  save: (address: string) => void,
  chatId?: string,
): Promise<void> {
  const signal = getSessionSignal();
  const errorText = '图片处理失败，请重试';
  const address = await pickImageOrShowError({
    purpose: chatId && `background-${chatId}`,
    errorText,
  });
  if (!address || signal.aborted) return;
  try {
    save(address);
    toast.success(i18n.t('切换成功'), IMAGE_UPLOAD_TOAST_OPTIONS);
  } catch (error) {
    logger.warning('Failed to change the background of a chat', error);
    toast.error(i18n.t(errorText), IMAGE_UPLOAD_TOAST_OPTIONS);
  }
}
