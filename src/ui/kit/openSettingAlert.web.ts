import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';

/**
 * Shows an alert about a missing permission. The alert has no button for the settings, because web
 * pages cannot open the browser's settings.
 */
export const openSettingAlert = (title: string, message?: string) =>
  showAlert(title, message || i18n.t('请在设置中开启相关权限'), [{ text: i18n.t('好的') }]);
