import { memo, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, View, type FlatListProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { contactsAtom, useAtomValue } from '@/core/state';
import { ThemedActivityIndicator } from '@/ui/kit';
import type { CommunityPost } from '../api';
import { CommunityPostCard } from '../post';
import { useAuthorPressHandlers } from './useAuthorPressHandlers';
import { useOpenPost } from './useOpenPost';

interface PostPaging {
  hasMorePosts: boolean;
  isLoadingMore: boolean;
  loadMorePosts: () => Promise<void>;
}

interface PostListProps extends Pick<
  FlatListProps<CommunityPost>,
  'ListHeaderComponent' | 'ListEmptyComponent'
> {
  posts: CommunityPost[];
  /** If omitted, the list never loads more posts. */
  paging?: PostPaging;
  /** Memoize this function and `toggleFavorite`. Otherwise, each like would re-render all rows. */
  toggleLike: (post: CommunityPost) => Promise<void>;
  toggleFavorite: (post: CommunityPost) => Promise<void>;
  /** The id of the author whose page contains this list. If set, authors cannot be pressed. */
  sourceAuthorId?: string;
  /** Whether each post shows the name of its community. */
  showsCommunity?: boolean;
  /** The height of a header that floats over the beginning of the list. */
  headerHeight?: number;
}

interface PostRowProps extends Pick<
  PostListProps,
  'toggleLike' | 'toggleFavorite' | 'sourceAuthorId' | 'showsCommunity'
> {
  post: CommunityPost;
  /** The name of the role whose community contains the post. */
  roleName?: string;
  openPost: ReturnType<typeof useOpenPost>;
  createAuthorPressHandler: ReturnType<typeof useAuthorPressHandlers>;
}

/**
 * Memoized, so that a like re-renders only one row. This only works if all functions in the props
 * are memoized as well.
 */
const PostRow = memo(function PostRow({
  post,
  roleName,
  sourceAuthorId,
  showsCommunity,
  openPost,
  createAuthorPressHandler,
  toggleLike,
  toggleFavorite,
}: PostRowProps) {
  const { t } = useTranslation();
  const open = () => openPost(post.id, sourceAuthorId);
  return (
    <CommunityPostCard
      post={post}
      mentionName={roleName}
      communityName={
        showsCommunity ? t('{{name}}的社群', { name: roleName ?? t('角色') }) : undefined
      }
      onPress={open}
      onAuthorPress={createAuthorPressHandler(post.author)}
      onComment={open}
      onLike={() => void toggleLike(post)}
      onFavorite={() => void toggleFavorite(post)}
    />
  );
});

export function PostList({
  posts,
  paging,
  toggleLike,
  toggleFavorite,
  sourceAuthorId,
  showsCommunity = false,
  headerHeight = 0,
  ListHeaderComponent,
  ListEmptyComponent,
}: PostListProps) {
  const { bottom } = useSafeAreaInsets();
  const contacts = useAtomValue(contactsAtom);
  const roleNames = useMemo(() => new Map(contacts.map(({ id, name }) => [id, name])), [contacts]);
  const openPost = useOpenPost();
  const createAuthorPressHandler = useAuthorPressHandlers(sourceAuthorId);
  // Keep the height of the footer constant. Each change would make the list call `onEndReached`
  // again, so a page that fails to load would be requested in an endless loop.
  const footer = paging?.hasMorePosts ? (
    <View style={{ height: 52 }} className="items-center justify-center">
      {paging.isLoadingMore ? <ThemedActivityIndicator size="small" /> : null}
    </View>
  ) : null;
  return (
    <FlatList
      className="flex-1"
      data={posts}
      keyExtractor={({ id }) => id}
      contentContainerStyle={{ paddingTop: headerHeight, paddingBottom: bottom + 32 }}
      windowSize={7}
      onEndReachedThreshold={0.4}
      onEndReached={() => {
        if (paging?.hasMorePosts && !paging.isLoadingMore) void paging.loadMorePosts();
      }}
      ListFooterComponent={footer}
      renderItem={({ item: post }) => (
        <PostRow
          post={post}
          sourceAuthorId={sourceAuthorId}
          showsCommunity={showsCommunity}
          openPost={openPost}
          createAuthorPressHandler={createAuthorPressHandler}
          toggleLike={toggleLike}
          toggleFavorite={toggleFavorite}
          // The id of a community is the id of its role.
          roleName={roleNames.get(post.communityId)}
        />
      )}
      ListHeaderComponent={ListHeaderComponent}
      ListEmptyComponent={ListEmptyComponent}
    />
  );
}
