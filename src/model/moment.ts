/** The progress of the AI in describing a moment's image. */
export enum MomentImageUnderstandStatus {
  PENDING = 'pending',
  SUCCESS = 'success',
  FAILED = 'failed',
  REJECTED = 'rejected',
}

export interface MomentComment {
  id: string;
  userId: string;
  content: string;
  createdAt: number;
  replyTo?: string;
}

export interface MomentAudienceMember {
  id: string;
  name: string;
  avatar?: string | number;
}

export type MomentVisibility = 'public' | 'selected' | 'private';

/** A post by the user or by a role in the moments feed. */
export interface MomentItem {
  id: string;
  userId: string;
  content: string;
  createdAt: number;
  likes: string[];
  comments: MomentComment[];
  visibility: MomentVisibility;
  selectedFriends?: MomentAudienceMember[];
  image?: string;
  imageUnderstandStatus?: MomentImageUnderstandStatus;
  imageUnderstandId?: string;
  imageUnderstandResult?: string;
}

/** `userId` is the id of the role that has liked, commented or posted. */
export interface MomentsNotification {
  id: string;
  type: 'like' | 'comment' | 'new_moment';
  momentId: string;
  userId: string;
  content?: string;
  commentId?: string;
  createdAt: number;
}

export interface MomentDraft {
  content: string;
  image: string | null;
  visibility: MomentVisibility;
  selectedFriends?: MomentAudienceMember[];
}
