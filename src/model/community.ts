export interface CommunitySettings {
  autoGenerateComments: boolean;
  /** Whether the user has confirmed the notice about the use of AI. */
  aiUsageAcknowledged: boolean;
}

export interface CommunityPostDraft {
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/**
 * A running AI generation for the community. The app polls the server until the generation has
 * ended.
 */
export interface CommunityJob {
  profileId: string;
  roleId: string;
  botId: string;
  target: 'feed' | 'author' | 'comments';
  /** The post for which comments are generated. Only set if `target` is "comments". */
  postId?: string;
  startedAt: number;
}
