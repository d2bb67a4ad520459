import { Image } from 'expo-image';
import { View } from 'react-native';
import { truncate } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from '../frames/ChatSystemHint';
import { useMessageContext } from '../MessageContext';

const redPacket: number = require('../../../../assets/images/red-packet.png');

const MAX_NAME_LENGTH = 15;

const shortenName = (name: string): string =>
  name.length > MAX_NAME_LENGTH ? `${truncate(name, MAX_NAME_LENGTH)}...` : name;

/** A notice that the user has opened a red packet (a gift of money) from a role. */
export function RedPacketOpenedNotice() {
  const { t } = useTranslation();
  const name = shortenName(useMessageContext().contact?.name || t('对方'));
  return (
    <ChatSystemHint>
      <View className="flex-row items-center gap-1.5">
        <Image source={redPacket} style={{ width: 14, height: 14 }} accessibilityLabel="" />
        <ChatSystemHintText
          type="sm"
          numberOfLines={2}
          className="shrink"
          style={{ lineHeight: scaleFontSizeInBrowsers(16) }}
        >
          {t('你领取了 {{name}} 的红包', { name })}
        </ChatSystemHintText>
      </View>
    </ChatSystemHint>
  );
}
