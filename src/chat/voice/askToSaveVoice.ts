import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';

/**
 * Asks whether to save the voice before the user leaves the screen. Without saving, the voice is
 * lost.
 */
export const askToSaveVoice = (question: string, save: () => unknown, leave: () => void): void =>
  showAlert(i18n.t('未保存的修改'), question, [
    { text: i18n.t('保存'), onPress: () => void save() },
    { text: i18n.t('离开'), style: 'destructive', onPress: leave },
    { text: i18n.t('取消'), style: 'cancel' },
  ]);
