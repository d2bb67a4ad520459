import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';

export function copyMessage(text: string): void {
  copyText(text).then(
    () => toast.success(i18n.t('复制成功')),
    // Copying fails on insecure connections, where browsers block access to the clipboard.
    () => toast.error(i18n.t('复制失败')),
  );
}
