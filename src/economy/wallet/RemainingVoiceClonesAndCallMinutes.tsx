import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { getAvailableCallMinutes, useAssets, voiceCloneQuotaQuery } from '@/core/balance';
import { RemainingCallMinutesIcon, RemainingVoicesIcon } from '@/ui/icons';

interface LabeledCountProps {
  icon: ReactNode;
  /** Undefined while the count is loading. */
  count?: number;
  label: string;
}

const LabeledCount = ({ icon, count, label }: LabeledCountProps) => (
  <View
    accessible
    role="img"
    accessibilityLabel={`${label}: ${count ?? '–'}`}
    className="flex-1 items-center px-1"
  >
    <View className="flex-row items-center gap-1">
      {icon}
      <Text
        className="text-[20px] leading-[26px] text-[#FF6F9E]"
        style={{ fontFamily: 'Quicksand' }}
      >
        {count === undefined ? '–' : `×${count}`}
      </Text>
    </View>
    <Text numberOfLines={2} className="text-center text-[11px] leading-4 text-text/70">
      {label}
    </Text>
  </View>
);

/**
 * Shows how many voice cards and call minutes the user has left. With each voice card, the user can
 * create a custom voice.
 */
export function RemainingVoiceClonesAndCallMinutes() {
  const { t } = useTranslation();
  const { assets } = useAssets();
  const { data: quota } = useQuery(voiceCloneQuotaQuery);
  return (
    <View className="min-h-[68px] flex-row items-center rounded-[18px] bg-white/85 py-2 dark:bg-white/5">
      <LabeledCount
        icon={<RemainingVoicesIcon />}
        count={quota && (quota.availableCount ?? 0)}
        label={t('音色卡')}
      />
      <View className="my-1 w-px self-stretch bg-text/10" />
      <LabeledCount
        icon={<RemainingCallMinutesIcon />}
        count={assets && getAvailableCallMinutes(assets.asset)}
        label={t('通话时长(分钟)')}
      />
    </View>
  );
}
