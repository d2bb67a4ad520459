import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';

interface AskToSaveChangesOptions {
  save: () => unknown;
  leave: () => void;
  title?: string;
  message?: string;
  discardText?: string;
}

/** Asks a user who leaves a screen with unsaved changes whether to save, discard or stay. */
export const askToSaveChanges = ({
  save,
  leave,
  title = i18n.t('未保存的修改'),
  message = i18n.t('您有未保存的修改，是否保存？'),
  discardText = i18n.t('放弃修改'),
}: AskToSaveChangesOptions): void =>
  showAlert(title, message, [
    { text: i18n.t('保存'), style: 'destructive', onPress: () => void save() },
    { text: discardText, onPress: leave },
    { text: i18n.t('取消'), style: 'cancel' },
  ]);
