import { useTranslation } from 'react-i18next';
import { View } from 'react-native';

const CARDS = [0, 1, 2, 3];

/** Cards without words, where the first roles will stand. */
export function ArrivingRoles() {
  const { t } = useTranslation();
  return (
    <View role="status" aria-label={t('加载中...')}>
      {CARDS.map((card) => (
        <View
          key={card}
          className="mx-4 mb-3 h-[150px] flex-row gap-3.5 rounded-3xl bg-surface p-4"
        >
          <View className="h-[84px] w-[84px] rounded-full bg-text/5" />
          <View className="flex-1 gap-3 pt-1.5">
            <View className="h-3.5 w-2/5 rounded-full bg-text/10" />
            <View className="h-2.5 w-full rounded-full bg-text/5" />
            <View className="h-2.5 w-4/5 rounded-full bg-text/5" />
          </View>
        </View>
      ))}
    </View>
  );
}
