import { apiClient, apiPath, WITHOUT_ERROR_TOASTS } from '@/core/api';

/** Describes a role to its agent at the beginning of a call. */
export interface AiConversationStartRequest {
  /** The role's id on the server. */
  botId: string;
  llmConfig: {
    systemPrompt: string;
    /** The newest messages of the chat. */
    userMessages: { role: string; content: string }[];
  };
  /** Undefined if the role has no voice. */
  voiceId?: string;
  appVariant?: string;
  appPrefix?: string;
  sttConfig?: object;
  agentConfig?: object;
}

export interface AiConversationSession {
  /** Identifies the session for `stop` and `heartbeat`. */
  id: string;
  /** Identifies the session for `speak`, in analytics and in call records. */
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

const DEFAULT_START_OPTIONS = {
  appVariant: 'ombrin',
  appPrefix: 'ombrin',
  sttConfig: { vadLevel: 3 },
  agentConfig: { interruptSpeechDuration: 500 },
};

/**
 * The backend's API for calls. The backend sends the role's agent to the room, and counts the call
 * minutes.
 */
export const aiConversationApi = {
  start: (request: AiConversationStartRequest, signal?: AbortSignal) =>
    apiClient.post<AiConversationSession>(
      `${API_PATH}/start`,
      {
        ...request,
        appVariant: request.appVariant ?? DEFAULT_START_OPTIONS.appVariant,
        appPrefix: request.appPrefix ?? DEFAULT_START_OPTIONS.appPrefix,
        sttConfig: request.sttConfig ?? DEFAULT_START_OPTIONS.sttConfig,
        agentConfig: request.agentConfig ?? DEFAULT_START_OPTIONS.agentConfig,
      },
      { needs: 'id', signal },
    ),

  /** The duration is in whole seconds. */
  stop: (id: string, duration: number) =>
    apiClient.post(`${API_PATH}/stop`, { id, duration }, WITHOUT_ERROR_TOASTS),

  /**
   * Reports that the call is still running. Resolves to the call minutes that the user has left.
   */
  async heartbeat(id: string): Promise<number> {
    const { remainingCallMinutes } = await apiClient.post<{ remainingCallMinutes: number }>(
      `${API_PATH}/heartbeat`,
      { id },
      WITHOUT_ERROR_TOASTS,
    );
    return remainingCallMinutes;
  },

  /** Makes the agent say a text. */
  speak: (sessionId: string, text: string) =>
    apiClient.post(`${API_PATH}/speak`, { sessionId, text }),

  getSession: () => apiClient.get(`${API_PATH}/session`),
  getTranscripts: (id: string, query?: object) =>
    apiClient.get(apiPath`/v1/ai-conversation/session/${id}/transcripts`, query),
};
