export interface CommunitySettings {
  autoGenerateComments: boolean;
  /** The user has confirmed the notice on the use of AI. */
  aiUsageAcknowledged: boolean;
}

export interface CommunityDraft {
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/** One AI generation that runs on the server and is watched until it ends. */
export interface CommunityJob {
  profileId: string;
  roleId: string;
  botId: string;
  target: 'feed' | 'author' | 'comments';
  /** Only for "comments": the post whose comments are generated. */
  postId?: string;
  startedAt: number;
}
