import { apiClient, apiPath, WITHOUT_ERROR_TOASTS } from '@/core/api';

/**
 * Settings that the server needs for a call: `sttConfig` for the speech recognition, and
 * `agentConfig` for the AI agent that speaks as the role.
 */
interface AiConversationSettings {
  appVariant: string;
  appPrefix: string;
  sttConfig: object;
  agentConfig: object;
}

const DEFAULT_AI_CONVERSATION_SETTINGS: AiConversationSettings = {
  appVariant: 'ombrin',
  appPrefix: 'ombrin',
  sttConfig: { vadLevel: 3 },
  agentConfig: { interruptSpeechDuration: 500 },
};

/** Describes a role to its AI agent at the beginning of a call. */
export interface AiConversationStartRequest extends Partial<AiConversationSettings> {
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

/**
 * A session with a role's AI agent. `start` only ensures that the response contains `id`, which the
 * app needs to stop the session. Other fields may be missing, so check `uid` and `taskId` before
 * using them.
 */
export interface AiConversationSession {
  /** The id for `stop` and `heartbeat`. Call records contain both this id and `sessionId`. */
  id: string;
  /** Another id of the same session. `speak` and analytics events use this id instead of `id`. */
  sessionId: string;
  taskId: string;
  /** The user's id in the room. */
  uid: string;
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
      { ...DEFAULT_AI_CONVERSATION_SETTINGS, ...request },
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

  speak: (sessionId: string, text: string) =>
    apiClient.post(`${API_PATH}/speak`, { sessionId, text }),

  // The server also offers the following two requests, but no screen uses them yet.
  getSession: () => apiClient.get<unknown>(`${API_PATH}/session`),
  getTranscripts: (id: string, query?: object) =>
    apiClient.get<unknown>(apiPath`/v1/ai-conversation/session/${id}/transcripts`, query),
};
