import { apiClient, apiPath, QUIETLY } from '@/core/api';

/** What a role's agent needs to know for a call. */
export interface AiConversationStartRequest {
  /** The id under which the server knows the role. */
  botId: string;
  llmConfig: {
    systemPrompt: string;
    /** The chat before the call. */
    userMessages: { role: string; content: string }[];
  };
  /** Absent where the role has no voice. */
  voiceId?: string;
  appVariant?: string;
  appPrefix?: string;
  sttConfig?: object;
  agentConfig?: object;
}

export interface AiConversationSession {
  /** For `stop` and `heartbeat`. */
  id: string;
  /** For `speak`; the call's id everywhere else. */
  sessionId: string;
  taskId: string;
  /** The user's id in the room. */
  uid: string;
  sdkAppId: number;
  userSig: string;
  roomId: number;
  maxDurationSeconds?: number;
}

const PATH = '/v1/ai-conversation';

const DEFAULTS = {
  appVariant: 'ombrin',
  appPrefix: 'ombrin',
  sttConfig: { vadLevel: 3 },
  agentConfig: { interruptSpeechDuration: 500 },
};

/** The backend's side of a call: it lets the role's agent into the room and counts the minutes. */
export const aiConversationApi = {
  start: (request: AiConversationStartRequest, signal?: AbortSignal) =>
    apiClient.post<AiConversationSession>(
      `${PATH}/start`,
      {
        ...request,
        appVariant: request.appVariant ?? DEFAULTS.appVariant,
        appPrefix: request.appPrefix ?? DEFAULTS.appPrefix,
        sttConfig: request.sttConfig ?? DEFAULTS.sttConfig,
        agentConfig: request.agentConfig ?? DEFAULTS.agentConfig,
      },
      { needs: 'id', signal },
    ),

  /** The duration is in whole seconds. */
  stop: (id: string, duration: number) => apiClient.post(`${PATH}/stop`, { id, duration }, QUIETLY),

  /** Gives the call minutes that the user has left. */
  async heartbeat(id: string): Promise<number> {
    const { remainingCallMinutes } = await apiClient.post<{ remainingCallMinutes: number }>(
      `${PATH}/heartbeat`,
      { id },
      QUIETLY,
    );
    return remainingCallMinutes;
  },

  /** Has the agent say a text aloud. */
  speak: (sessionId: string, text: string) => apiClient.post(`${PATH}/speak`, { sessionId, text }),

  getSession: () => apiClient.get(`${PATH}/session`),
  getTranscripts: (id: string, query?: object) =>
    apiClient.get(apiPath`/v1/ai-conversation/session/${id}/transcripts`, query),
};
