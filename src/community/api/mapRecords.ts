/*
 * Turns community records from the server into the shapes the app works with. Pages of posts and
 * of comments go through a mapper that converts their items, and authors in both go through
 * `mapAuthor`. The caller supplies `communityId`, the local id of the role, since the server's
 * records don't contain it.
 */
import type {
  CommunityAuthor,
  CommunityCommentPage,
  CommunityPost,
  CommunityPostPage,
  ServerCommunityAuthor,
  ServerCommunityCommentPage,
  ServerCommunityPost,
  ServerCommunityPostPage,
} from './records';

export function mapAuthor(
  { identity, nickname, avatar }: ServerCommunityAuthor,
  communityId: string,
): CommunityAuthor {
  // A "BOT" author gets the local `communityId`, because the role's page is opened with that id.
  // Authors of other types keep their server id.
  const author: CommunityAuthor =
    identity.type === 'BOT'
      ? { kind: 'role', id: communityId, name: nickname }
      : { kind: 'npc', id: identity.id, name: nickname };
  // The app's type has an optional `avatar` that can't be null, so a null from the server leaves
  // the property out.
  if (avatar != null) author.avatar = avatar;
  return author;
}

export const mapPost = (post: ServerCommunityPost, communityId: string): CommunityPost => ({
  id: post.id,
  communityId,
  author: mapAuthor(post.author, communityId),
  content: post.text,
  image: null,
  createdAt: Date.parse(post.createdAt),
  likeCount: post.likeCount,
  commentCount: post.commentCount,
  displayCommentCount: post.displayCommentCount,
  liked: post.likedByMe,
  favorited: post.favoritedByMe,
  comments: [],
});

export const mapPage = (
  { items, hasMore, nextCursor }: ServerCommunityPostPage,
  communityId: string,
): CommunityPostPage => ({
  items: items.map((post) => mapPost(post, communityId)),
  hasMore,
  nextCursor,
});

/**
 * The spread must come before `items`, or the server's unmapped comments would replace the mapped
 * ones.
 */
export const toCommentPage = (
  page: ServerCommunityCommentPage,
  communityId: string,
): CommunityCommentPage => ({
  ...page,
  items: page.items.map(({ id, author, body, createdAt }) => ({
    id,
    author: mapAuthor(author, communityId),
    content: body,
    createdAt: Date.parse(createdAt),
  })),
});
