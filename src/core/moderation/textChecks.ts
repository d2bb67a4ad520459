import { apiClient, type ApiRequestOptions } from '../api';
import { getSessionSignal } from '../events/signals';
import { DEFAULT_AUDIT_GROUP_ID } from '../uploads';

/** The backend's names for the kinds of texts. */
const APP_TO_BACKEND_TEXT_KINDS: ReadonlyMap<string, string> = new Map([
  ['CHAT_INPUT', 'chat'],
  ['PERSONA_INPUT', 'persona'],
  ['NICKNAME_INPUT', 'nickname'],
]);

/**
 * What the checked text is for. Other strings are also allowed, because the backend knows more
 * kinds of texts.
 */
type TextKind = 'CHAT_INPUT' | 'PERSONA_INPUT' | 'NICKNAME_INPUT' | (string & {});

/** Returns the fields that all requests for the moderation of texts have. */
const toModerationFields = (scene: TextKind) => ({
  groupId: DEFAULT_AUDIT_GROUP_ID,
  scene: APP_TO_BACKEND_TEXT_KINDS.get(scene) ?? scene,
});

interface SensitiveWordCheckResult {
  isApproved: boolean;
  /** The sensitive words that moderation has found in the text. The server calls them "hint". */
  hint: string[];
}

/** The delay before a slow check is sent a second time. Most checks end much sooner. */
const RESEND_IF_NO_RESPONSE_AFTER_MS = 8000;

/**
 * Sends a second request if the first gets no response for some seconds, and uses the response that
 * arrives first. This helps after a short loss of connection, for example in a tunnel, when the
 * first request would fail only after its timeout of a minute.
 */
function requestTwiceIfSlow<Result>(send: () => Promise<Result>): Promise<Result> {
  const signal = getSessionSignal();
  let timer: ReturnType<typeof setTimeout>;
  const secondResponse = new Promise<Result>((resolve) => {
    timer = setTimeout(() => {
      // Ignore errors of this second request, because the first request may still succeed.
      if (!signal.aborted) send().then(resolve, () => undefined);
    }, RESEND_IF_NO_RESPONSE_AFTER_MS);
  });
  return Promise.race([send(), secondResponse]).finally(() => clearTimeout(timer));
}

/**
 * Checks a text for sensitive words. Rejects if the server cannot check the text, so that no
 * unchecked text passes.
 */
export const checkText = (
  text: string,
  scene: TextKind,
  options?: ApiRequestOptions,
): Promise<SensitiveWordCheckResult> =>
  requestTwiceIfSlow(() =>
    apiClient.post('/v1/ai/text/check', { text, ...toModerationFields(scene) }, options),
  );

/** Checks several texts for sensitive words in one request. Resolves to the server's response. */
export const batchCheckText = (texts: string[], scene: TextKind): Promise<unknown> =>
  apiClient.post('/v1/ai/text/batchCheck', {
    contentList: texts.map((text) => ({ text })),
    ...toModerationFields(scene),
  });

interface AiTextModerationResult {
  isApproved: boolean;
  rejectLabels: string[];
}

/**
 * Asks the AI to review the description of a role (an AI character). Unlike `checkText`, the AI
 * also rejects unacceptable content without sensitive words.
 */
export const reviewContent = (
  content: string,
  promptKey?: string,
): Promise<AiTextModerationResult> =>
  apiClient.post('/v1/ai/content/review', {
    content,
    promptKey: promptKey || 'role',
    ...toModerationFields('role'),
  });

/** Asks the AI to improve a text. Resolves to the server's response. */
export const optimizeContent = <T = unknown>(
  content: string,
  promptKey: string,
  promptSuffix?: string,
): Promise<T> =>
  apiClient.post<T>('/v1/ai/content/optimize', {
    content,
    promptKey,
    promptSuffix: promptSuffix || undefined,
  });
