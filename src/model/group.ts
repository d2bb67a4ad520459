import type { LastMessageInfo } from './contact';

/** One role in a group. */
export interface GroupMember {
  roleId: string;
  name: string;
  avatar?: string | number;
  cid?: string;
}

/** One that was ticked in a list of roles. */
export interface PickedRole {
  id: string;
  name: string;
  avatar?: string | number;
}

/** A chat with several roles at once. */
export interface ChatGroup {
  id: string;
  /** The server's conversation id, and the group's chat id in the message store. */
  cid: string;
  name: string;
  avatar?: string;
  avatarAuditRejected?: boolean;
  /** In order of joining. */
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
  /** Used instead of `lastMessage` for everything but text. */
  lastMessageI18n?: { key: string; params?: Record<string, string> };
  lastMessageTime?: number;
  lastMessageRole?: LastMessageInfo['lastMessageRole'];
}
