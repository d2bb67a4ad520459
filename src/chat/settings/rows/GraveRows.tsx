import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { ChatSettingIcon } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { pageOf } from '../settingEvents';

interface GraveRowsProps {
  contact: Contact;
  onClear: () => void;
  onReport: () => void;
}

/** The rows to clear the chat and to report the role. */
export function GraveRows({ contact, onClear, onReport }: GraveRowsProps) {
  const { t } = useTranslation();
  const press = (content: string, open: () => void) => () => {
    sensorTrack.click('edit_settings_click', { content_info: { content }, ...pageOf(contact) });
    open();
  };
  return (
    <>
      <SettingRow
        title={t('清空聊天记录')}
        icon={<ChatSettingIcon name="clear" />}
        onPress={press('chat_clear_settings', onClear)}
      />
      <SettingRow
        title={t('举报')}
        icon={<ChatSettingIcon name="report" />}
        onPress={press('chat_report', onReport)}
      />
    </>
  );
}
