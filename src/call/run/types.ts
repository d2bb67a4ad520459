import type { ChatConfig, Contact, MomentItem, UserProfile } from '@/model';
import type { AiConversationSession, AiDialogueState, AiSubtitleMessage } from '../session';

type CallConnectionState = 'idle' | 'connecting' | 'joined' | 'ending' | 'ended' | 'error';

/**
 * What the user or the role has said in one round of the conversation (one question with its
 * answer).
 */
export type SubtitleEntry = Pick<AiSubtitleMessage, 'roundid' | 'sender' | 'text' | 'end'>;

export interface VoiceCallOptions {
  botId: string;
  /**
   * The call starts as soon as this value is true. If the value is missing, the call starts
   * immediately.
   */
  autoJoin?: boolean;
  contact?: Contact;
  profile?: UserProfile;
  moments?: MomentItem[];
  config: ChatConfig;
}

export interface CallState {
  phase: CallConnectionState;
  /**
   * The latest event of the call, in the user's language. The screen shows this text only until the
   * user has entered the room.
   */
  statusText: string;
  errorText?: string;
  /** The id of the agent (the AI that speaks for the role), while the agent is in the room. */
  remoteUserId?: string;
  aiState?: AiDialogueState;
  session?: AiConversationSession;
  /** The time at which the AI agent first entered the room, in milliseconds. */
  connectedAt?: number;
  /**
   * The time at which the connection was lost, in milliseconds. The call's duration stops there.
   * Undefined while the connection works.
   */
  connectionLostAt?: number;
  /**
   * Whether no call minutes are left. Also true whenever the server has ended the call, because the
   * server usually does so when no minutes are left.
   */
  quotaExhausted: boolean;
  /** Whether the user has been silent for five minutes. */
  inactivityTimedOut: boolean;
  startRejected: boolean;
  isMuted: boolean;
  isSpeakerOn: boolean;
  /** The two newest subtitles, finished or not. */
  subtitles: SubtitleEntry[];
  /** All finished subtitles. They are stored with the call's record in the chat. */
  transcript: SubtitleEntry[];
}

/** The result of a call that has ended or paused. Covers only the part since the last pause. */
export interface CallEndResult {
  /** Whole seconds since the AI agent entered the room. */
  duration: number;
  /** Whether the AI agent has entered the room. */
  wasConnected: boolean;
  sessionId?: string;
  conversationId?: string;
  /** The user's id in the room, which is the `sender` of the user's entries in the transcript. */
  userId?: string;
  transcript: SubtitleEntry[];
  /**
   * Resolves when the server has stopped the session, or when the request to stop it has failed.
   * Never rejects.
   */
  whenStopped?: Promise<void>;
}

/**
 * The operations of a call. Their promises never reject, because failures appear in the call's
 * state.
 */
export interface CallActions {
  joinCall(): Promise<void>;
  /** Ends the session and leaves the room. `joinCall` can then begin another session. */
  pauseSession(): Promise<CallEndResult>;
  hangup(): Promise<CallEndResult>;
  /** Makes the AI agent stop talking. Resolves to whether the command was sent. */
  interruptAI(): Promise<boolean>;
  toggleMute(): Promise<void>;
  toggleSpeaker(): Promise<void>;
}

export interface VoiceCall extends CallState, CallActions {
  canToggleControls: boolean;
}
