export interface CommunitySettings {
  autoGenerateComments: boolean;
  /** Whether the user has confirmed the notice about the use of AI. */
  aiUsageAcknowledged: boolean;
}

export interface CommunityDraft {
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/** An AI generation on the server. The app checks its progress until it ends. */
export interface CommunityJob {
  profileId: string;
  roleId: string;
  botId: string;
  target: 'feed' | 'author' | 'comments';
  /** Only for "comments": the post whose comments are generated. */
  postId?: string;
  startedAt: number;
}
