import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { pickImg } from '@/core/moderation';
import { toast } from '@/platform/toast';

/**
 * Lets the user choose the picture behind a chat. Its upload may outlast the screen; of several for
 * one chat the newest counts.
 */
export async function pickBackground(
  save: (address: string) => void,
  chatId?: string,
): Promise<void> {
  const { isOutlived } = startSessionWork();
  try {
    const address = await pickImg({ place: chatId && `background-${chatId}` });
    if (address && !isOutlived()) save(address);
  } catch {
    // In place of the toast that says the picture is loading.
    if (!isOutlived()) toast.error(i18n.t('图片处理失败，请重试'), { id: 'checkImage' });
  }
}
