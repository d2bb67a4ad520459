import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { GroupInfo } from '../../message/MessageContext';
import { ChatSettingIcon, type ChatSettingIconName } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';

interface GroupRowProps {
  groupInfo: GroupInfo;
  icon: ChatSettingIconName;
  /** A translation key. */
  title: string;
  right?: ReactNode;
  isDestructive?: boolean;
  /** What analytics hears of a press. */
  content?: string;
  event?: string;
  sourcePage?: string;
  onPress: () => void;
}

/** Keeps its size beside a long text. */
export const RowIcon = ({ name }: { name: ChatSettingIconName }) => (
  <View className="shrink-0">
    <ChatSettingIcon name={name} />
  </View>
);

/** A row of a group's settings that opens something. */
export function GroupRow({
  groupInfo,
  icon,
  title,
  right,
  isDestructive,
  content,
  event = 'edit_group_click',
  sourcePage,
  onPress,
}: GroupRowProps) {
  const { t } = useTranslation();
  return (
    <SettingRow
      title={t(title)}
      icon={<RowIcon name={icon} />}
      right={right}
      isDestructive={isDestructive}
      onPress={() => {
        if (content) {
          sensorTrack.click(event, {
            content_info: { content },
            group_info: groupInfo,
            ...(sourcePage !== undefined && { event_info: { source_page: sourcePage } }),
          });
        }
        onPress();
      }}
    />
  );
}
