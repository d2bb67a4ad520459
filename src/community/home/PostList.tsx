import { FlatList } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ThemedActivityIndicator } from '@/ui/kit';
import type { CommunityPost } from '../api';
import type { useCommunity } from '../data';
import { CommunityPostCard } from '../post';
import { tellFavorited } from './tellFavorited';
import { useOpenAuthor } from './useOpenAuthor';
import { useOpenPost } from './useOpenPost';

interface PostListProps {
  community: ReturnType<typeof useCommunity>;
  posts: CommunityPost[];
  /** What a floating header covers. */
  top: number;
}

export function PostList({ community, posts, top }: PostListProps) {
  const { bottom } = useSafeAreaInsets();
  const openPost = useOpenPost();
  const openAuthor = useOpenAuthor();
  const { activeContact, hasMorePosts, isLoadingMore, loadMorePosts } = community;
  const { toggleLike, toggleFavorite } = community;
  return (
    <FlatList
      className="flex-1"
      data={posts}
      keyExtractor={({ id }) => id}
      contentContainerStyle={{ paddingTop: top, paddingBottom: bottom + 16 }}
      onEndReachedThreshold={0.4}
      onEndReached={() => {
        if (hasMorePosts && !isLoadingMore) void loadMorePosts();
      }}
      ListFooterComponent={
        isLoadingMore ? <ThemedActivityIndicator size="small" className="py-4" /> : null
      }
      renderItem={({ item: post }) => (
        <CommunityPostCard
          post={post}
          mentionName={activeContact?.name}
          onPress={() => openPost(post.id)}
          onAuthorPress={openAuthor(post.author)}
          onComment={() => openPost(post.id)}
          onLike={() => void toggleLike(post.communityId, post.id)}
          onFavorite={() => {
            tellFavorited(post.favorited);
            void toggleFavorite(post.communityId, post.id);
          }}
        />
      )}
    />
  );
}
