import { apiClient, apiPath, WITHOUT_ERROR_TOASTS } from '@/core/api';

/** Describes a role to its AI agent at the beginning of a call. */
export interface AiConversationStartRequest {
  /** The role's id on the server. */
  botId: string;
  llmConfig: {
    systemPrompt: string;
    /** The newest messages of the chat, from both the user and the role. */
    userMessages: { role: string; content: string }[];
  };
  /** Undefined if the role has no voice. */
  voiceId?: string;
}

/** Sent with each `AiConversationStartRequest`. */
const CALL_SETTINGS = {
  appVariant: 'ombrin',
  appPrefix: 'ombrin',
  sttConfig: { vadLevel: 3 },
  agentConfig: { interruptSpeechDuration: 500 },
};

/** A session with a role's AI agent, which speaks for the role in a call. */
export interface AiConversationSession {
  /** The id for `stop` and `heartbeat`. */
  id: string;
  /** Another id of the same session, for `speak` and analytics events. */
  sessionId: string;
  /** The id of the agent's task. If it is missing, the app sends no commands to the agent. */
  taskId?: string;
  /** The user's id in the room. Without it, the user cannot enter the room. */
  uid?: string;
  sdkAppId: number;
  userSig: string;
  roomId: number;
  maxDurationSeconds?: number;
}

const API_PATH = '/v1/ai-conversation';

/**
 * The backend's API for calls. The backend sends the role's AI agent to the room, and counts the
 * call minutes.
 */
export const aiConversationApi = {
  start: (request: AiConversationStartRequest, signal?: AbortSignal) =>
    apiClient.post<AiConversationSession>(
      `${API_PATH}/start`,
      { ...CALL_SETTINGS, ...request },
      { needs: 'id', signal },
    ),

  /** Ends the session with this `id`. The duration is in whole seconds. */
  stop: (id: string, duration: number) =>
    apiClient.post(`${API_PATH}/stop`, { id, duration }, WITHOUT_ERROR_TOASTS),

  /**
   * Reports that the session with this `id` is still running. Resolves to the call minutes that the
   * user has left.
   */
  async heartbeat(id: string): Promise<number> {
    const { remainingCallMinutes } = await apiClient.post<{ remainingCallMinutes: number }>(
      `${API_PATH}/heartbeat`,
      { id },
      WITHOUT_ERROR_TOASTS,
    );
    return remainingCallMinutes;
  },

  /** Makes the AI agent say the text. Unlike the other functions, needs the `sessionId`. */
  speak: (sessionId: string, text: string) =>
    apiClient.post(`${API_PATH}/speak`, { sessionId, text }),

  // No screen uses the following two endpoints yet.
  getSession: () => apiClient.get<unknown>(`${API_PATH}/session`),
  getTranscripts: (id: string, query?: object) =>
    apiClient.get<unknown>(apiPath`/v1/ai-conversation/session/${id}/transcripts`, query),
};
