import type { LastMessageInfo } from './contact';

export interface GroupMember {
  roleId: string;
  name: string;
  avatar?: string | number;
  cid?: string;
}

/** The data of a role that the user can select in a list, for example for a new group. */
export interface RoleSummary {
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
   * The translation key of a preview such as "[Image]". Used instead of `lastMessage` if the newest
   * message is not a text.
   */
  lastMessageI18n?: { key: string; params?: Record<string, string> };
  lastMessageTime?: number;
  lastMessageRole?: LastMessageInfo['lastMessageRole'];
}
