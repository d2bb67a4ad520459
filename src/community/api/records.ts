/** The server's record of a role's community. */
export interface CommunityInfo {
  /**
   * "GENERATING" while the AI writes posts or comments. A value that is not listed here means that
   * the AI's last attempt has failed.
   */
  status: 'UNINITIALIZED' | 'IDLE' | 'GENERATING' | (string & {});
  settings: CommunityAutoPostSettings;
  generationPricing?: { postsFree?: { canUseFreeNow?: boolean } };
}

/**
 * Who writes posts when the community is refreshed automatically: the role, the NPCs (other AI
 * characters), or both.
 */
export interface CommunityAutoPostSettings {
  autoRefreshBotPosts: boolean;
  autoRefreshNpcPosts: boolean;
}

/** Who writes the new posts. "MIXED" means the role and the NPCs. */
export type GeneratedPostAuthorKind = 'MIXED' | 'CHARACTER' | 'NPC';

export interface CommunityAuthor {
  /**
   * The author's id on the server. For the community's own role, this is the role's id on this
   * device, which is needed to open the role's page.
   */
  id: string;
  name: string;
  avatar?: string;
  kind: 'role' | 'npc' | 'user';
}

export interface CommunityComment {
  id: string;
  author: CommunityAuthor;
  content: string;
  createdAt: number;
}

export interface CommunityPost {
  id: string;
  /**
   * The local id of the role whose community contains the post. The app adds this id, because the
   * server identifies the role by another id (`botId`).
   */
  communityId: string;
  author: CommunityAuthor;
  content: string;
  image: string | null;
  createdAt: number;
  likeCount: number;
  /** The real number of comments. */
  commentCount: number;
  /**
   * The number of comments that cards show: the server adds an invented number to `commentCount`.
   */
  displayCommentCount: number;
  liked: boolean;
  favorited: boolean;
  comments: CommunityComment[];
}

/** A page of posts. On the last page, `nextCursor` is missing. */
export interface CommunityPostPage {
  items: CommunityPost[];
  hasMore: boolean;
  nextCursor?: string | null;
}

export interface CommunityCommentPage {
  items: CommunityComment[];
  nextCursor?: string | null;
  commentCount: number;
  /** The server allows a fixed number of comments per post. This is the number that is left. */
  remainingCommentCapacity: number;
}

/** The name and the avatar with which a role appears in its community. */
export interface CommunityCharacter {
  nickname: string;
  avatar?: string | null;
}

export interface ServerCommunityAuthor {
  identity: { type: string; id: string };
  nickname: string;
  avatar?: string | null;
}

export interface ServerCommunityPost {
  id: string;
  author: ServerCommunityAuthor;
  text: string;
  createdAt: string;
  likeCount: number;
  commentCount: number;
  displayCommentCount: number;
  likedByMe: boolean;
  favoritedByMe: boolean;
}

export interface ServerCommunityComment {
  id: string;
  author: ServerCommunityAuthor;
  body: string;
  createdAt: string;
}

export type ServerCommunityPostPage = Omit<CommunityPostPage, 'items'> & {
  items: ServerCommunityPost[];
};

export type ServerCommunityCommentPage = Omit<CommunityCommentPage, 'items'> & {
  items: ServerCommunityComment[];
};
