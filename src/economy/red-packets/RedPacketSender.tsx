import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn, truncate } from '@/core/app';
import type { Contact } from '@/model';
import { Avatar } from '@/ui/kit';

export type Sender = Pick<Contact, 'name' | 'avatar'>;

const LONGEST_NAME = 8;

const shorten = (name = ''): string =>
  name.length > LONGEST_NAME ? `${truncate(name, LONGEST_NAME)}...` : name;

/** Returns the text that names the sender. The closed and the open red packet both show it. */
export function useSenderLine(name?: string): string {
  const { t } = useTranslation();
  return t('{{name}}发来的红包', { name: shorten(name) });
}

interface RedPacketSenderProps {
  contact: Sender;
  size: number;
  /** The color of the ring around the avatar. */
  ring: string;
  className: string;
  textClassName: string;
}

export const RedPacketSender = ({
  contact: { name, avatar },
  size,
  ring,
  className,
  textClassName,
}: RedPacketSenderProps) => (
  <View className={className}>
    <View className="rounded-full" style={{ padding: 2, backgroundColor: ring }}>
      <Avatar uri={avatar} size={size} name={name} />
    </View>
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      className={cn('[font-size:15px] [line-height:22px]', textClassName)}
    >
      {useSenderLine(name)}
    </Text>
  </View>
);
