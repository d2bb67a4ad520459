export interface CommunitySettings {
  autoGenerateComments: boolean;
  /** Whether the user has confirmed the notice about the use of AI. */
  aiUsageAcknowledged: boolean;
}

export interface CommunityPostDraft {
  content: string;
  /** The file name of the app's copy of the image, not a URI. */
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/**
 * A request for posts or comments that the AI writes, which can cost the user money. The target
 * "author" stands for posts by the role that the community belongs to.
 */
export type PostOrCommentGeneration = {
  profileId: string;
  roleId: string;
  botId: string;
} & ({ target: 'feed' | 'author'; postId?: undefined } | { target: 'comments'; postId: string });

/**
 * A job in which the server generates posts or comments. The app polls the server until the job has
 * ended.
 */
export type CommunityJob = PostOrCommentGeneration & { startedAt: number };
