/** What the server knows of a role's community. */
export interface CommunityInfo {
  /** Every other value than these three means that the last generation failed. */
  status: 'UNINITIALIZED' | 'IDLE' | 'GENERATING' | (string & {});
  settings: CommunityServerSettings;
  generationPricing?: { postsFree?: { canUseFreeNow?: boolean } };
}

/** Who may post when the community renews itself. */
export interface CommunityServerSettings {
  autoRefreshBotPosts: boolean;
  autoRefreshNpcPosts: boolean;
}

/** Who posts: the role and the others, only the role, only the others. */
export type CommunityGenerationMode = 'MIXED' | 'CHARACTER' | 'NPC';

export interface CommunityAuthor {
  /** A role's own posts bear its local id, so that they lead to it. */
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
  /** The local id of the role. */
  communityId: string;
  author: CommunityAuthor;
  content: string;
  image: string | null;
  createdAt: number;
  likeCount: number;
  /** How many comments were generated. */
  commentCount: number;
  /** The number for cards. */
  displayCommentCount: number;
  liked: boolean;
  favorited: boolean;
  comments: CommunityComment[];
}

/** A page without `nextCursor` is the last one. */
export interface CommunityPostPage {
  items: CommunityPost[];
  hasMore: boolean;
  nextCursor?: string | null;
}

export interface CommunityCommentPage {
  items: CommunityComment[];
  nextCursor?: string | null;
  commentCount: number;
  /** How many more may be generated. */
  remainingCommentCapacity: number;
}

/** The role as its community presents it. */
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
