import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { pickImg, PICKING_TOAST } from '@/core/moderation';
import { toast } from '@/platform/toast';

/**
 * Lets the user choose the picture behind a chat. Its upload may outlast the screen; of several for
 * one chat the newest counts.
 */
export async function pickBackground(
  save: (address: string) => void,
  chatId?: string,
): Promise<void> {
  const signal = getSessionSignal();
  try {
    const address = await pickImg({ place: chatId && `background-${chatId}` });
    if (!address || signal.aborted) return;
    save(address);
    toast.success(i18n.t('切换成功'), PICKING_TOAST);
  } catch {
    if (!signal.aborted) toast.error(i18n.t('图片处理失败，请重试'), PICKING_TOAST);
  }
}
