import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Avatar, formatListTimestamp, ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import type { ChatParticipant } from '../data/useChatParticipants';
import { PressableResult } from '../rows/PressableResult';

export interface SelectableRowProps {
  selected: boolean;
  onPress: () => void;
}

interface PaymentRowProps extends SelectableRowProps {
  giver: ChatParticipant;
  title: ReactNode;
  time: number;
  children: ReactNode;
}

/** A row for a transfer or a gift, with the name of the payer and the time. */
export function GiftOrTransferRow({
  giver,
  title,
  time,
  selected,
  onPress,
  children,
}: PaymentRowProps) {
  const { t } = useTranslation();
  const startOfToday = useStartOfToday();
  return (
    <PressableResult
      selected={selected}
      onPress={onPress}
      className="min-h-[112px] pb-[15px] pt-3.5"
    >
      <View className="min-h-6 flex-row items-center gap-2">
        <Avatar uri={giver.avatar} size={24} name={giver.name} />
        <ThemedText
          type="comment"
          numberOfLines={1}
          className="min-w-0 flex-1 font-medium"
          style={{ lineHeight: scaleFontSizeInBrowsers(18) }}
        >
          {title}
        </ThemedText>
        <ThemedText
          type="xs"
          className="text-text/70"
          style={{ fontSize: scaleFontSizeInBrowsers(11) }}
        >
          {formatListTimestamp(time, t, startOfToday)}
        </ThemedText>
      </View>
      <View className="ml-8 mt-2 flex-row items-center gap-3">{children}</View>
    </PressableResult>
  );
}

export const GiftOrTransferNote = ({ text }: { text: string }) =>
  text ? (
    <ThemedText
      type="comment"
      numberOfLines={1}
      className="mt-0.5 text-text/70"
      style={{ lineHeight: scaleFontSizeInBrowsers(18) }}
    >
      {text}
    </ThemedText>
  ) : null;
