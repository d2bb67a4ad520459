import { router, type Href } from 'expo-router';
import { FlatList, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { GroupMember } from '@/model';
import { Avatar, Navbar, ThemedText } from '@/ui/kit';
import { useChatSearchContext } from '../data/useChatSearchContext';
import { useChatSearchTracking } from '../data/useChatSearchTracking';
import { useSearchScreenColors } from '../rows/useSearchScreenColors';
import { useGroupMembers } from './useGroupMembers';

/**
 * A screen with all group members. A press on a member opens the list of messages from that member.
 */
export function ChatSearchMembersPage() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const context = useChatSearchContext();
  const { trackItemClick } = useChatSearchTracking('CHAT_SEARCH_MEMBERS', context);

  const open = (memberId: string) => () => {
    const { chatId: id, groupId } = context;
    if (!groupId) return;
    trackItemClick('member');
    router.push({ pathname: '/chat/search/member', params: { id, groupId, memberId } } as Href);
  };

  return (
    <View className="flex-1 bg-surface">
      <Navbar title={t('依群组成员查找')} />
      <FlatList
        className="flex-1"
        contentContainerStyle={{ paddingBottom: bottom }}
        data={useGroupMembers(context)}
        keyExtractor={({ roleId }) => roleId}
        renderItem={({ item }) => <MemberRow member={item} onPress={open(item.roleId)} />}
      />
    </View>
  );
}

function MemberRow({ member, onPress }: { member: GroupMember; onPress: () => void }) {
  const { line } = useSearchScreenColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={member.name}
      onPress={onPress}
      className="min-h-[74px] flex-row items-center gap-3 pl-4 hover:bg-surface-muted focus-visible:-outline-offset-2 active:bg-surface-muted"
    >
      <Avatar uri={member.avatar} size={40} name={member.name} />
      <View
        className="flex-1 justify-center self-stretch border-b pr-4"
        style={{ borderColor: line }}
      >
        <ThemedText numberOfLines={1}>{member.name}</ThemedText>
      </View>
    </Pressable>
  );
}
