import { memo } from 'react';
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

interface PostRowProps extends Pick<
  PostListProps,
  'toggleLike' | 'toggleFavorite' | 'sourceAuthorId' | 'showsCommunity'
> {
  post: CommunityPost;
  /** Whose community it is. */
  roleName?: string;
  openPost: ReturnType<typeof useOpenPost>;
  openAuthor: ReturnType<typeof useOpenAuthor>;
}

/** Drawn anew only with its own post, however often the list is. */
const PostRow = memo(function PostRow({ post, roleName, sourceAuthorId, ...row }: PostRowProps) {
  const { t } = useTranslation();
  const open = () => row.openPost(post.id, sourceAuthorId);
  return (
    <CommunityPostCard
      post={post}
      mentionName={roleName}
      communityName={row.showsCommunity ? `${roleName ?? t('角色')}${t('的社群')}` : undefined}
      onPress={open}
      onAuthorPress={sourceAuthorId ? undefined : row.openAuthor(post.author)}
      onComment={open}
      onLike={() => void row.toggleLike(post)}
      onFavorite={() => void row.toggleFavorite(post)}
    />
  );
});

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
      windowSize={7}
      onEndReachedThreshold={0.4}
      onEndReached={() => {
        if (paging?.hasMorePosts && !paging.isLoadingMore) void paging.loadMorePosts();
      }}
      ListFooterComponent={
        paging?.isLoadingMore ? <ThemedActivityIndicator size="small" className="py-4" /> : null
      }
      renderItem={({ item: post }) => (
        <PostRow
          {...{ post, sourceAuthorId, showsCommunity, openPost, openAuthor }}
          {...{ toggleLike, toggleFavorite }}
          roleName={contacts.find(({ id }) => id === post.communityId)?.name}
        />
      )}
      {...parts}
    />
  );
}
