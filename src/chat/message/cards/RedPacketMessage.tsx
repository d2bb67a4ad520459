import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { trackRedPacketEvent } from '@/economy';
import type { RedPacketMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { ClaimedRedPacketSvg, ExpiredRedPacketSvg, IssuedRedPacketSvg } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { PressableCard } from './PressableCard';
import { getMaxMoneyCardLines, moneyCardStyles } from './moneyCardStyles';

const backgroundImage: number = require('../../../../assets/economy/red-packets/red-packet-bg.png');

interface RedPacketMessageProps {
  redPacket: RedPacketMessageContent;
  onPress?: () => void;
}

const STATUS_ICONS = {
  issued: IssuedRedPacketSvg,
  claimed: ClaimedRedPacketSvg,
  expired: ExpiredRedPacketSvg,
};

const WHITE = '#ffffff';

const ANALYTICS_NAMES_BY_STATUS: Record<string, string> = {
  issued: 'unredeemed',
  claimed: 'redeemed',
};

/**
 * A red packet (a gift of money) from a role. Contains Pirra, the app's currency. The money of a
 * transfer, in contrast, only exists in the role-play.
 */
export function RedPacketMessage({ redPacket, onPress }: RedPacketMessageProps) {
  const { t } = useTranslation();
  const { status, redPacketName } = redPacket;
  const isExpired = status === 'expired';
  const StatusIcon = STATUS_ICONS[status] ?? ExpiredRedPacketSvg;
  const name = redPacketName || t('红包');

  const handlePress = () => {
    trackRedPacketEvent('button_click', redPacket, ANALYTICS_NAMES_BY_STATUS[status] ?? 'expired');
    if (isExpired) toast.error(t('红包已过期'), { id: 'red-packet-message-error' });
    else onPress?.();
  };

  return (
    <PressableCard
      label={name}
      style={[moneyCardStyles.card, styles.ofRole]}
      onPress={onPress && handlePress}
    >
      {isExpired ? (
        <View className="absolute inset-0 bg-cancel/70" />
      ) : (
        <Image source={backgroundImage} style={StyleSheet.absoluteFill} accessibilityLabel="" />
      )}
      <View className="min-h-[42px] flex-row items-center gap-2.5">
        <StatusIcon />
        <View className="min-w-0 flex-1">
          <ThemedText
            numberOfLines={getMaxMoneyCardLines()}
            color={WHITE}
            className="font-bold"
            style={styles.name}
          >
            {name}
          </ThemedText>
          {status === 'claimed' ? (
            <ThemedText type="sm" numberOfLines={1} color={WHITE}>
              {t('已领取')}
            </ThemedText>
          ) : null}
        </View>
      </View>
      <View style={moneyCardStyles.line} />
      <ThemedText type="sm" color={WHITE} className="pb-2 pt-1.5 opacity-70">
        {t('红包')}
      </ThemedText>
      {status === 'claimed' ? (
        <View pointerEvents="none" className="absolute inset-0 bg-white/40" />
      ) : null}
    </PressableCard>
  );
}

const styles = StyleSheet.create({
  ofRole: { borderTopLeftRadius: 0, overflow: 'hidden' },
  name: { lineHeight: scaleFontSizeInBrowsers(22) },
});
