import { Linking } from 'react-native';
import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';

/** Shows that a permission is missing, with a button that opens the system's settings. */
export const openSettingAlert = (title: string, message?: string) =>
  showAlert(title, message || i18n.t('请在设置中开启相关权限'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('好的'), onPress: () => void Linking.openSettings() },
  ]);
