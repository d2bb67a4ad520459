import type { LastMessageInfo } from './contact';

/** A role in a group chat. */
export interface GroupMember {
  roleId: string;
  name: string;
  avatar?: string | number;
  cid?: string;
}

/** A role that the user has selected in a list. */
export interface PickedRole {
  id: string;
  name: string;
  avatar?: string | number;
}

/** A chat with several roles. */
export interface ChatGroup {
  id: string;
  /**
   * The server's conversation id. Also the id under which the device stores the group's messages.
   */
  cid: string;
  name: string;
  avatar?: string;
  avatarAuditRejected?: boolean;
  /** The members in the order in which they joined. */
  members: GroupMember[];
  createdAt: number;
  updatedAt: number;
  memorySyncEnabled?: boolean;
  kickoffPending?: boolean;
  interactionCount?: number;
  memoryExtraction?: { groupMemoryList: string[] };
  pinned?: boolean;
  pinnedAt?: number;
  background?: string;
  clearMessagesTs?: number;
  deleted?: boolean;
  lastMessage?: string;
  /**
   * A preview that is translated when it is shown. Replaces `lastMessage` for all messages except
   * text messages.
   */
  lastMessageI18n?: { key: string; params?: Record<string, string> };
  lastMessageTime?: number;
  lastMessageRole?: LastMessageInfo['lastMessageRole'];
}
