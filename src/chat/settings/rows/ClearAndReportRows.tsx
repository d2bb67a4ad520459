import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { ChatSettingIcon } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { getRoleAnalyticsProperties } from '../settingsTracking';

interface ClearAndReportRowsProps {
  contact: Contact;
  onClear: () => void;
  onReport: () => void;
}

export function ClearAndReportRows({ contact, onClear, onReport }: ClearAndReportRowsProps) {
  const { t } = useTranslation();
  const createPressHandler = (content: string, open: () => void) => () => {
    sensorTrack.click('edit_settings_click', {
      content_info: { content },
      ...getRoleAnalyticsProperties(contact),
    });
    open();
  };
  return (
    <>
      <SettingRow
        title={t('清空聊天记录')}
        icon={<ChatSettingIcon name="clear" />}
        onPress={createPressHandler('chat_clear_settings', onClear)}
      />
      <SettingRow
        title={t('举报')}
        icon={<ChatSettingIcon name="report" />}
        onPress={createPressHandler('chat_report', onReport)}
      />
    </>
  );
}
