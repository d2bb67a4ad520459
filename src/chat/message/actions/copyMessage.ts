import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';

export function copyMessage(text: string): void {
  copyText(text).then(
    () => toast.success(i18n.t('复制成功')),
    // Browsers keep the clipboard from pages without a secure connection.
    () => toast.error(i18n.t('复制失败')),
  );
}
