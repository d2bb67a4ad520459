import { apiClient, type ApiRequestOptions } from '../api';
import { DEFAULT_AUDIT_GROUP_ID } from '../uploads';
import { requestTwiceIfSlow } from './requestTwiceIfSlow';

/**
 * Maps each purpose of a checked text to the backend's name for this purpose. Callers can use
 * either name, for example "CHAT_INPUT" or "chat".
 */
const BACKEND_TEXT_PURPOSES = {
  CHAT_INPUT: 'chat',
  PERSONA_INPUT: 'persona',
  NICKNAME_INPUT: 'nickname',
  chat: 'chat',
  persona: 'persona',
  nickname: 'nickname',
} as const;

type TextPurpose = keyof typeof BACKEND_TEXT_PURPOSES;

interface SensitiveWordCheckResult {
  isApproved: boolean;
  /** The sensitive words that moderation has found in the text. The server calls them "hint". */
  hint: string[];
}

/**
 * Checks a text for sensitive words. Rejects if the server cannot check the text, so that no
 * unchecked text passes.
 */
export const checkText = (
  text: string,
  scene: TextPurpose,
  options?: Omit<ApiRequestOptions, 'signal'>,
): Promise<SensitiveWordCheckResult> =>
  requestTwiceIfSlow((signal) =>
    apiClient.post(
      '/v1/ai/text/check',
      { text, groupId: DEFAULT_AUDIT_GROUP_ID, scene: BACKEND_TEXT_PURPOSES[scene] },
      { ...options, signal },
    ),
  );

/** Checks several texts for sensitive words in one request. Resolves to the server's response. */
export const batchCheckText = (texts: string[], scene: TextPurpose): Promise<unknown> =>
  apiClient.post('/v1/ai/text/batchCheck', {
    contentList: texts.map((text) => ({ text })),
    groupId: DEFAULT_AUDIT_GROUP_ID,
    scene: BACKEND_TEXT_PURPOSES[scene],
  });

interface AiTextModerationResult {
  isApproved: boolean;
  rejectLabels: string[];
}

/**
 * Asks the AI to review a text, such as the description of a role (an AI character). The AI also
 * rejects unacceptable content that `checkText` misses because it contains no sensitive words.
 */
export const reviewContent = (
  content: string,
  promptKey?: string,
): Promise<AiTextModerationResult> =>
  apiClient.post('/v1/ai/content/review', {
    content,
    promptKey: promptKey || 'role',
    groupId: DEFAULT_AUDIT_GROUP_ID,
    scene: 'role',
  });

/** Asks the AI to improve a text. */
export const optimizeContent = (
  content: string,
  promptKey: string,
  promptSuffix?: string,
): Promise<unknown> =>
  apiClient.post('/v1/ai/content/optimize', {
    content,
    promptKey,
    promptSuffix: promptSuffix || undefined,
  });
