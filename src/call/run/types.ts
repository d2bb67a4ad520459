import type { ChatConfig, Contact, MomentItem, UserProfile } from '@/model';
import type { AiConversationSession, AiDialogueState, AiSubtitleMessage } from '../session';

type CallPhase = 'idle' | 'connecting' | 'joined' | 'ending' | 'ended' | 'error';

/** A thing that was said. */
export type SubtitleEntry = Pick<AiSubtitleMessage, 'roundid' | 'sender' | 'text' | 'end'>;

export interface CallInputs {
  /** The id under which the server knows the role. */
  botId: string;
  /** Whether the call starts by itself. */
  autoJoin?: boolean;
  contact?: Contact;
  profile?: UserProfile;
  moments?: MomentItem[];
  config: ChatConfig;
}

/** What a screen sees of a call. */
export interface CallState {
  phase: CallPhase;
  statusText: string;
  errorText?: string;
  /** The agent, while it is in the room. */
  remoteUserId?: string;
  aiState?: AiDialogueState;
  session?: AiConversationSession;
  /** When the agent first came; 0 before. */
  connectedAt: number;
  /** Since when nothing has come over the line; 0 while all is well. The call lasts until then. */
  brokenSince: number;
  /** The server has ended the call, or says that no call minutes are left. */
  quotaExhausted: boolean;
  /** The user has said nothing for five minutes. */
  inactivityTimedOut: boolean;
  /** The server will not have this role called. */
  startRejected: boolean;
  isMuted: boolean;
  isSpeakerOn: boolean;
  /** The last two things that were said. */
  subtitles: SubtitleEntry[];
  /** All that was said to its end. */
  transcript: SubtitleEntry[];
}

export interface CallEndResult {
  /** Whole seconds since the agent came. */
  duration: number;
  sessionId?: string;
  conversationId?: string;
  /** Settles once the server has heard of the end, or could not be told; it never rejects. */
  whenStopped?: Promise<void>;
}

/** None of them rejects. */
export interface CallOperations {
  joinCall(): Promise<void>;
  /** Ends the session and leaves the room; `joinCall` begins a new one. */
  pauseSession(): Promise<CallEndResult>;
  hangup(): Promise<CallEndResult>;
  /** Answers whether the agent was asked to stop talking. */
  interruptAI(): Promise<boolean>;
  toggleMute(): Promise<void>;
  toggleSpeaker(): Promise<void>;
}

export interface TrtcCall extends CallState, CallOperations {
  canToggleControls: boolean;
}
