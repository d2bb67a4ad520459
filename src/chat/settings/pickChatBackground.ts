import { pickAndSaveImage } from '@/core/moderation';

/**
 * Lets the user choose a background image for a chat. The upload continues if the user leaves the
 * screen. If the user chooses another image during the upload, only the newer image is used.
 */
export const pickChatBackground = (save: (url: string) => void, chatId?: string): Promise<void> =>
  pickAndSaveImage({
    purpose: chatId && `background-${chatId}`,
    save,
    successText: '切换成功',
    errorText: '图片处理失败，请重试',
  });
