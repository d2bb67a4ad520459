import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';
import { ChatSettingIcon, type ChatSettingIconName } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';

interface GroupSettingRowProps {
  groupInfo: GroupAnalyticsInfo;
  icon: ChatSettingIconName;
  titleKey: string;
  right?: ReactNode;
  isDestructive?: boolean;
  /** The `content` of the analytics event for a press. If absent, no event is sent. */
  content?: string;
  event?: string;
  /**
   * The value of `source_page` in the analytics event. Defaults to the name of the previous page.
   * Pass '' to omit `source_page`.
   */
  sourcePage?: string;
  onPress: () => void;
}

/** An icon that does not shrink beside a long title. */
export const SettingRowIcon = ({ name }: { name: ChatSettingIconName }) => (
  <View className="shrink-0">
    <ChatSettingIcon name={name} />
  </View>
);

export function GroupSettingRow({
  groupInfo,
  icon,
  titleKey,
  right,
  isDestructive,
  content,
  event = 'edit_group_click',
  sourcePage,
  onPress,
}: GroupSettingRowProps) {
  const { t } = useTranslation();
  return (
    <SettingRow
      title={t(titleKey)}
      icon={<SettingRowIcon name={icon} />}
      right={right}
      isDestructive={isDestructive}
      onPress={() => {
        if (content) {
          sensorTrack.click(event, {
            content_info: { content },
            group_info: groupInfo,
            event_info: sourcePage === undefined ? undefined : { source_page: sourcePage },
          });
        }
        onPress();
      }}
    />
  );
}
