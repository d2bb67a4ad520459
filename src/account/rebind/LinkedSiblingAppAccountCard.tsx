import { useQuery } from '@tanstack/react-query';
import { View } from 'react-native';
import { queryKeys } from '@/core/query';
import { ThemedText } from '@/ui/kit';
import { getPublicProfile } from './bindApi';

/** Shows the user's account in Tascal, the sibling app, which is linked to this account. */
export function LinkedSiblingAppAccountCard({ uid }: { uid: string }) {
  const { data } = useQuery({
    queryKey: [queryKeys.profile, uid],
    queryFn: () => getPublicProfile(uid),
  });
  return (
    <View className="rounded-2xl bg-primary/20 px-4 py-3">
      <ThemedText type="moment">已綁定的tascal帳號：{data?.nickname}</ThemedText>
    </View>
  );
}
