import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { formatExpireAt } from '@/core/i18n/timeLabels';
import type { RedPacketAction } from '@/model';
import { Button, ThemedText } from '@/ui/kit';
import { RedPacketSender, type Sender } from './RedPacketSender';

const paper = require('../../../assets/economy/red-packets/red-packet-model-open.png') as number;
const button = require('../../../assets/economy/red-packets/red-packet-claim-btn.png') as number;
const buttonDisabled =
  require('../../../assets/economy/red-packets/red-packet-claim-btn-disabled.png') as number;

/* The paper is as light in the dark, and so is what stands on it. */
const INK = '#333333';
const QUIET_INK = '#736C69';

interface OpenRedPacketProps {
  contact: Sender;
  redPacket: RedPacketAction;
  /** The closed packet still lies on it. */
  isCovered: boolean;
  isClaiming: boolean;
  onClaim: () => void;
}

/** What is in the packet. */
export function OpenRedPacket({
  contact,
  redPacket,
  isCovered,
  isClaiming,
  onClaim,
}: OpenRedPacketProps) {
  const { t } = useTranslation();
  const { blessing, amount, status, currencyType, expireAt } = redPacket;
  const isClaimed = status === 'claimed';
  const isTimed = currencyType === 'timed_pirra';
  const label = isClaiming ? t('领取中...') : isClaimed ? t('已领取') : t('领取');
  return (
    <View style={StyleSheet.absoluteFill}>
      <Image source={paper} accessibilityLabel="" style={StyleSheet.absoluteFill} />
      <RedPacketSender
        contact={contact}
        size={34}
        ring="#ffffff"
        className="mt-[80px] items-center gap-0.5"
        textClassName="px-7 text-black/70"
      />
      <View className="absolute inset-x-7 top-[142px] h-[60px] justify-center">
        <ThemedText
          numberOfLines={2}
          color={INK}
          className="text-center font-bold"
          style={styles.blessing}
        >
          {blessing ?? t('恭喜发财')}
        </ThemedText>
      </View>
      <View className="absolute inset-x-4 top-[212px] flex-row items-center justify-center gap-2.5">
        <ThemedText
          numberOfLines={1}
          adjustsFontSizeToFit
          className="shrink text-primary"
          style={styles.amount}
        >
          {amount}
        </ThemedText>
        {isTimed ? (
          <LinearGradient
            colors={['#EC6930', '#3ABDFF']}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={styles.badge}
          >
            <ThemedText color="#ffffff" className="font-bold" style={styles.badgeText}>
              {t('限时Pirra')}
            </ThemedText>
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
          source={isClaimed ? buttonDisabled : button}
          accessibilityLabel=""
          style={StyleSheet.absoluteFill}
        />
        <ThemedText type="lg" color={isClaimed ? '#d25041' : '#4e4a46'} className="font-bold">
          {label}
        </ThemedText>
      </Button>
      {isTimed ? (
        <View className="absolute inset-x-4 top-[370px]">
          <ThemedText color={QUIET_INK} className="text-center" style={styles.note}>
            {t('限时 Pirra 过期时间为') + formatExpireAt(expireAt)}
          </ThemedText>
          <ThemedText color={QUIET_INK} className="text-center" style={styles.note}>
            {t('活动期间内优先消耗限时Pirra')}
          </ThemedText>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  blessing: { fontSize: 19, lineHeight: 26 },
  amount: { fontFamily: 'Quicksand', fontSize: 64, lineHeight: 72 },
  badge: { borderRadius: 10, paddingHorizontal: 9 },
  badgeText: { fontSize: 11, lineHeight: 20 },
  note: { fontSize: 11, lineHeight: 15 },
});
