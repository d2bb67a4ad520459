import { useTranslation } from 'react-i18next';
import { FlatList, type FlatListProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { contactsAtom, useAtomValue } from '@/core/state';
import { ThemedActivityIndicator } from '@/ui/kit';
import type { CommunityPost } from '../api';
import type { useCommunity } from '../data';
import { CommunityPostCard } from '../post';
import { useOpenAuthor } from './useOpenAuthor';
import { useOpenPost } from './useOpenPost';

type ListParts = Pick<FlatListProps<CommunityPost>, 'ListHeaderComponent' | 'ListEmptyComponent'>;

interface PostListProps extends ListParts {
  posts: CommunityPost[];
  /** Without it the list shows what is loaded already. */
  paging?: Pick<
    ReturnType<typeof useCommunity>,
    'hasMorePosts' | 'isLoadingMore' | 'loadMorePosts'
  >;
  toggleLike: (post: CommunityPost) => Promise<void>;
  toggleFavorite: (post: CommunityPost) => Promise<void>;
  /** Whose page the list stands on: no post leads there again. */
  sourceAuthorId?: string;
  /** Whether each post names its community. */
  showsCommunity?: boolean;
  /** What a floating header covers. */
  top?: number;
}

/** Posts as they stand on every community screen. */
export function PostList({
  posts,
  paging,
  toggleLike,
  toggleFavorite,
  sourceAuthorId,
  showsCommunity = false,
  top = 0,
  ...parts
}: PostListProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const contacts = useAtomValue(contactsAtom);
  const openPost = useOpenPost();
  const openAuthor = useOpenAuthor();
  return (
    <FlatList
      className="flex-1"
      data={posts}
      keyExtractor={({ id }) => id}
      contentContainerStyle={{ paddingTop: top, paddingBottom: bottom + 32 }}
      onEndReachedThreshold={0.4}
      onEndReached={() => {
        if (paging?.hasMorePosts && !paging.isLoadingMore) void paging.loadMorePosts();
      }}
      ListFooterComponent={
        paging?.isLoadingMore ? <ThemedActivityIndicator size="small" className="py-4" /> : null
      }
      renderItem={({ item: post }) => {
        const roleName = contacts.find(({ id }) => id === post.communityId)?.name;
        const open = () => openPost(post.id, sourceAuthorId);
        return (
          <CommunityPostCard
            post={post}
            mentionName={roleName}
            communityName={showsCommunity ? `${roleName ?? t('角色')}${t('的社群')}` : undefined}
            onPress={open}
            onAuthorPress={sourceAuthorId ? undefined : openAuthor(post.author)}
            onComment={open}
            onLike={() => void toggleLike(post)}
            onFavorite={() => void toggleFavorite(post)}
          />
        );
      }}
      {...parts}
    />
  );
}
