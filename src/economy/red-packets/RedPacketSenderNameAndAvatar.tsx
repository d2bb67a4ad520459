import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn, truncate } from '@/core/app';
import type { Contact } from '@/model';
import { Avatar } from '@/ui/kit';

export type RedPacketSenderInfo = Pick<Contact, 'name' | 'avatar'>;

const MAX_NAME_LENGTH = 8;

const truncateName = (name = ''): string =>
  name.length > MAX_NAME_LENGTH ? `${truncate(name, MAX_NAME_LENGTH)}...` : name;

/** Returns the text "Red packet from X". A red packet is a gift of money. */
export function useRedPacketSentByLabel(name?: string): string {
  const { t } = useTranslation();
  return t('{{name}}发来的红包', { name: truncateName(name) });
}

interface RedPacketSenderProps {
  contact: RedPacketSenderInfo;
  size: number;
  ringColor: string;
  className: string;
  textClassName: string;
}

export const RedPacketSenderNameAndAvatar = ({
  contact: { name, avatar },
  size,
  ringColor,
  className,
  textClassName,
}: RedPacketSenderProps) => (
  <View className={className}>
    <View className="rounded-full" style={{ padding: 2, backgroundColor: ringColor }}>
      <Avatar uri={avatar} size={size} name={name} />
    </View>
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      className={cn('[font-size:15px] [line-height:22px]', textClassName)}
    >
      {useRedPacketSentByLabel(name)}
    </Text>
  </View>
);
