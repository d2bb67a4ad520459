import type { LocalMessage, MessageRole } from './message';

export type Gender = 'male' | 'female' | 'other';

/** How often a role does something of its own accord. */
export type Frequency = 'always' | 'sometimes' | 'never';

export type ReviewStatus =
  | 'ACTIVE'
  | 'INITIAL_REVIEW_PENDING'
  | 'INITIAL_REVIEW_REJECTED'
  | 'UPDATE_REVIEW_PENDING'
  | 'UPDATE_REVIEW_REJECTED';

export interface ContactVoice {
  /** A system voice or one of the user's cloned voices. */
  voiceId?: string;
  frequency: Frequency;
  voiceName?: string;
}

export interface AutoSummary {
  enabled: boolean;
  /** How many new messages make a new summary due. */
  interval: number;
  lastSummaryIndex?: number;
  lastSummarizedAt?: number;
  prompt?: string;
  summary?: string;
}

/** One thing that a role remembers. */
export interface MemoryItem {
  /** At most 500 characters. */
  content: string;
  /** The server's id, once it is stored there. */
  id?: string;
  /** Made on the device; the server knows the memory by it. */
  clientMemoryId?: string;
  clientMemoryTs?: number;
  syncFailedReason?: string;
  /** A local edit that the server has not accepted yet. */
  pendingUpdate?: boolean;
}

/** The list preview of a chat's newest message. */
export interface LastMessageInfo {
  lastMessage: string;
  lastMessageRole?: MessageRole;
  lastMessageTime?: number;
  lastMessageType?: string;
}

/** What the conversation list and the chat keep of a role on this device only. */
export interface ContactListState extends Partial<LastMessageInfo> {
  lastAssistantMessage?: LastMessageInfo;
  status?: string;
  isBusy?: boolean;
  pinned?: boolean;
  pinnedAt?: number;
  /** The server has not taken the last pin or release from the list of chats, which stands here. */
  hasOwnPin?: boolean;
  interactionCount?: number;
  pendingTransferMessages?: LocalMessage[];
  pendingRedPacketMessages?: LocalMessage[];
}

/** A role: an AI character that the user chats with. Its id is also its chat's id. */
export interface Contact extends ContactListState {
  id: string;
  name: string;

  serverId?: string;
  /** The server's conversation id, absent until the chat is bound. */
  cid?: string;
  /** The public role that this one was copied from. */
  templateId?: string;
  creationMode?: 'basic' | 'professional';
  deleted?: boolean;
  /** The public role that this one was copied from is gone. */
  sourceDeleted?: boolean;

  gender?: Gender;
  /** An address, a stored local file reference, or an image shipped with the app. */
  avatar?: string | number;
  backgrounds?: string[];
  aiPersona?: string;
  speakingStyle?: string;
  commonExpressions?: string;
  greeting?: string;
  age?: string;
  height?: string;
  birthday?: string;
  appearance?: string;
  identity?: string;
  intro?: string;
  firstMeeting?: string;
  creatorName?: string;
  creatorWords?: string;

  myPersona?: string;
  /** Least and most bubbles of one reply. */
  msgRange?: [number, number];
  /** How many recent messages the model receives. */
  memoryCount?: number;
  stickersFrequency?: Frequency;
  pokeFrequency?: Frequency;
  momentFrequency?: Frequency;
  disableSticker?: boolean;
  disableTap?: boolean;
  disableActionDescription?: boolean;
  allowTransfer?: boolean;
  languageCode?: string;
  voice?: ContactVoice;
  tapSuffix?: string;
  autoSummary?: AutoSummary;
  /** A local image behind the chat. */
  background?: string;

  /** What a group's director reads of the role. It is written once, and stays on the device. */
  groupBriefCard?: string;

  memories?: string;
  memoryList?: MemoryItem[];

  reviewStatus?: ReviewStatus;
  viewerStatus?: string;
  canChat?: boolean;
  canEdit?: boolean;
  canEditReason?: string;
  settingVersion?: string | number;
  /** A copy's own, as the server last told of it: the one above may be of its source. */
  ownVersion?: string | number;
  roleType?: string;

  /** The role has blocked the user. */
  blocked?: boolean;
  /** The user has blocked the role. */
  blockedByUser?: boolean;
}

/** The unread state of one chat; there is none when nothing is unread. */
export interface UnreadEntry {
  contactId: string;
  count: number;
  firstMessageId?: string;
}

/** The built-in assistant that brings the announcements. */
export const OFFICIAL_ASSISTANT_ID = 'official-assistant';
