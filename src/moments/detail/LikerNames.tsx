import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { MomentLike } from '@/ui/icons';
import { useMomentUserLookup } from '../card';

export function LikerNames({ likes }: { likes: readonly string[] }) {
  const { t } = useTranslation();
  const getUser = useMomentUserLookup();
  if (likes.length === 0) return null;
  return (
    <View className="mt-2 flex-row gap-2.5 rounded-2xl bg-primary/10 px-3.5 py-3">
      <View className="h-5 justify-center">
        <MomentLike stroke="none" />
      </View>
      <Text className="shrink text-[14px] leading-5 text-text">
        {likes.map((id) => getUser(id).name).join(t('、'))}
        <Text className="text-text/70">{` ${t('等{{count}}人赞了', { count: likes.length })}`}</Text>
      </Text>
    </View>
  );
}
