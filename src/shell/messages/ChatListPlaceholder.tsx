import { useTranslation } from 'react-i18next';
import { View } from 'react-native';

/** The max number of placeholder rows. About this many rows fit on a phone screen. */
const MAX_PLACEHOLDER_ROWS = 9;

/** Placeholder rows that are shown until the order of the chats is known. */
export function ChatListPlaceholder({ count }: { count: number }) {
  const { t } = useTranslation();
  return (
    <View role="status" aria-label={t('加载中...')}>
      {Array.from({ length: Math.min(count, MAX_PLACEHOLDER_ROWS) }, (_, index) => (
        <View key={index} className="h-[66px] flex-row items-center gap-3 px-4">
          <View className="h-[42px] w-[42px] rounded-full bg-text/5" />
          <View className="flex-1 gap-3">
            <View className="h-3 w-1/4 rounded-full bg-text/10" />
            <View className="h-2 w-1/2 rounded-full bg-text/10" />
          </View>
        </View>
      ))}
    </View>
  );
}
