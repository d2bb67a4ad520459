import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { formatExpireAt } from '@/core/i18n/timeLabels';
import type { RedPacketMessageContent } from '@/model';
import { Button } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import {
  RedPacketSenderNameAndAvatar,
  type RedPacketSenderInfo,
} from './RedPacketSenderNameAndAvatar';

const backgroundImage =
  require('../../../assets/economy/red-packets/red-packet-model-open.png') as number;
const buttonImage =
  require('../../../assets/economy/red-packets/red-packet-claim-btn.png') as number;
const disabledButtonImage =
  require('../../../assets/economy/red-packets/red-packet-claim-btn-disabled.png') as number;

// Use fixed text colours, because the image of the red packet is the same in light and dark mode.
const TEXT_COLOR = '#333333';
const SECONDARY_TEXT_COLOR = '#736C69';

interface OpenedRedPacketProps {
  contact: RedPacketSenderInfo;
  redPacket: RedPacketMessageContent;
  /** Whether the closed red packet still covers this component. */
  isCovered: boolean;
  isClaiming: boolean;
  onClaim: () => void;
}

/** Shows the amount and the greeting in an opened red packet (a gift of money). */
export function OpenedRedPacket({
  contact,
  redPacket,
  isCovered,
  isClaiming,
  onClaim,
}: OpenedRedPacketProps) {
  const { t } = useTranslation();
  const { blessing, amount, status, currencyType, expireAt } = redPacket;
  const isClaimed = status === 'claimed';
  const isTimed = currencyType === 'timed_pirra';
  const label = isClaiming ? t('领取中...') : isClaimed ? t('已领取') : t('领取');
  return (
    <View aria-hidden={isCovered} style={StyleSheet.absoluteFill}>
      <Image source={backgroundImage} accessibilityLabel="" style={StyleSheet.absoluteFill} />
      <RedPacketSenderNameAndAvatar
        contact={contact}
        size={34}
        ringColor="#ffffff"
        className="mt-[80px] items-center gap-0.5"
        textClassName="px-7 text-black/70"
      />
      <View className="absolute inset-x-7 top-[142px] h-[60px] justify-center">
        <Text
          numberOfLines={2}
          allowFontScaling={false}
          className="text-center font-bold [font-size:19px] [line-height:26px]"
          style={{ color: TEXT_COLOR }}
        >
          {blessing ?? t('恭喜发财')}
        </Text>
      </View>
      <View className="absolute inset-x-4 top-[212px] flex-row items-center justify-center gap-2.5">
        <FittedText
          className="shrink text-primary [font-size:64px] [line-height:72px]"
          style={{ fontFamily: 'Quicksand' }}
        >
          {amount}
        </FittedText>
        {isTimed ? (
          <LinearGradient
            colors={['#EC6930', '#3ABDFF']}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={styles.badge}
          >
            <Text
              allowFontScaling={false}
              className="font-bold text-white [font-size:11px] [line-height:20px]"
            >
              {t('限时Pirra')}
            </Text>
          </LinearGradient>
        ) : null}
      </View>
      <Button
        accessibilityLabel={label}
        disabled={isCovered || isClaiming || isClaimed}
        className="absolute top-[312px] h-[50px] w-[190px] self-center rounded-full"
        style={{ opacity: isClaiming ? 0.6 : 1 }}
        onPress={onClaim}
      >
        <Image
          source={isClaimed ? disabledButtonImage : buttonImage}
          accessibilityLabel=""
          style={StyleSheet.absoluteFill}
        />
        <FittedText
          className="max-w-[166px] text-[18px] font-bold"
          style={{ color: isClaimed ? '#d25041' : '#4e4a46' }}
        >
          {label}
        </FittedText>
      </Button>
      {isTimed ? (
        <View className="absolute inset-x-2.5 top-[370px]">
          {[
            t('限时 Pirra 过期时间为') + formatExpireAt(expireAt),
            t('活动期间内优先消耗限时Pirra'),
          ].map((note) => (
            <FittedText
              key={note}
              className="text-center text-[11px] leading-[15px]"
              style={{ color: SECONDARY_TEXT_COLOR }}
            >
              {note}
            </FittedText>
          ))}
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: { borderRadius: 10, paddingHorizontal: 9 },
});
