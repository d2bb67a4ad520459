import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';

/** Shows that a permission is missing. Web pages cannot open the browser's settings. */
export const openSettingAlert = (title: string, message?: string) =>
  showAlert(title, message || i18n.t('请在设置中开启相关权限'), [{ text: i18n.t('好的') }]);
