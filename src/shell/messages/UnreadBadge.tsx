import type { TFunction } from 'i18next';
import { Text, View } from 'react-native';
import { formatBadgeCount } from '@/ui/kit/shared/formatBadgeCount';

export const UnreadBadge = ({ count, t }: { count: number; t: TFunction }) => (
  <View className="absolute -right-1.5 -top-1 h-[18px] min-w-[18px] items-center justify-center rounded-full bg-danger px-[5px]">
    <Text
      allowFontScaling={false}
      role="img"
      aria-label={t('{{count}} 条未读消息', { count })}
      className="[font-size:11px] font-semibold [line-height:14px] text-white"
    >
      {formatBadgeCount(count)}
    </Text>
  </View>
);
