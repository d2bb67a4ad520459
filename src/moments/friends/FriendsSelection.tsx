import { useTranslation } from 'react-i18next';
import { FlatList, Pressable, Text, View } from 'react-native';
import type { Contact } from '@/model';
import { Selected, UnSelected } from '@/ui/icons';
import { Avatar, BottomSafeAreaView, Button, EmptyState, goBackOrToTabs, Navbar } from '@/ui/kit';
import { NoChatsIllustration, NoSearchResultsIllustration } from '@/ui/illustrations';
import { SearchField } from './SearchField';
import { useMomentAudiencePicker } from './useMomentAudiencePicker';

interface FriendRowProps {
  friend: Contact;
  isChosen: boolean;
  onPress: () => void;
}

const FriendRow = ({ friend: { name, avatar }, isChosen, onPress }: FriendRowProps) => (
  <Pressable
    accessibilityRole="checkbox"
    accessibilityLabel={name}
    aria-checked={isChosen}
    className={`min-h-16 flex-row items-center gap-3 rounded-2xl px-4 ${isChosen ? 'bg-primary/10' : 'bg-surface'}`}
    onPress={onPress}
  >
    <Avatar uri={avatar} size={40} name={name} />
    <Text numberOfLines={1} className="min-w-0 flex-1 text-[16px] leading-[22px] text-text">
      {name}
    </Text>
    {isChosen ? <Selected /> : <UnSelected />}
  </Pressable>
);

/** The screen on which the user chooses the friends (roles) who can see a moment. */
export function FriendsSelection() {
  const { t } = useTranslation();
  const choice = useMomentAudiencePicker();
  const { search, listed, isAllChosen } = choice;
  const count = choice.chosen.length;
  const confirm = () => {
    choice.confirm();
    goBackOrToTabs();
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar
        transparent
        title={t('选择好友')}
        right={
          <Button
            text={t(isAllChosen ? '取消全选' : '全选')}
            className="min-h-11"
            textClassName="text-[14px] leading-5"
            onPress={choice.toggleAll}
          />
        }
      />
      <SearchField value={search} onChange={choice.setSearch} />
      <FlatList
        className="flex-1"
        data={listed}
        extraData={choice.chosen}
        keyExtractor={({ id }) => id}
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="grow gap-2 px-4 pb-4"
        renderItem={({ item }) => (
          <FriendRow
            friend={item}
            isChosen={choice.isChosen(item.id)}
            onPress={() => choice.toggle(item)}
          />
        )}
        ListEmptyComponent={
          <EmptyState
            hideDescription
            pic={search ? <NoSearchResultsIllustration /> : <NoChatsIllustration />}
            title={t(search ? '没有找到匹配的好友' : '暂无好友')}
          />
        }
      />
      <View className="px-4 pb-3 pt-2">
        <Button
          variant="confirm"
          disabled={count === 0}
          text={count > 0 ? t('确定 ({{count}})', { count }) : t('请选择好友')}
          onPress={confirm}
        />
      </View>
      <BottomSafeAreaView />
    </View>
  );
}
