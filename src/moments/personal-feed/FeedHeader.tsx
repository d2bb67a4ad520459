import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { formatStatus } from '@/core/profile';
import { Avatar } from '@/ui/kit';
import { EditableFeedCover, FeedCoverWithoutImage } from './EditableFeedCover';
import type { FeedOwner } from './useFeedOwner';

export function FeedHeader({ owner, count }: { owner: FeedOwner; count: number }) {
  const { t } = useTranslation();
  const name = owner.name || t('TA');
  const status = formatStatus(owner.status ?? '', t);
  return (
    <View className="pb-4">
      {owner.isSelf ? <EditableFeedCover userId={owner.id} /> : <FeedCoverWithoutImage />}
      <View className="-mt-[46px] flex-row items-end justify-between px-4">
        <View className="rounded-full border-4 border-white">
          <Avatar uri={owner.avatar} size={84} name={name} />
        </View>
        <Text className="pb-3 text-[13px] leading-[18px] text-text/70">
          {t('{{count}} 条动态', { count })}
        </Text>
      </View>
      <Text role="heading" className="mt-3 px-4 text-[20px] font-semibold leading-7 text-text">
        {name}
      </Text>
      {status ? (
        <Text className="mt-1 px-4 text-[14px] leading-5 text-text/70">{status}</Text>
      ) : null}
    </View>
  );
}
