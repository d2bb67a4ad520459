import { apiClient, type ApiRequestOptions } from '../api';
import { getSessionSignal } from '../events/signals';
import { DEFAULT_AUDIT_GROUP_ID } from '../uploads';

/** The backend has new names for the scenes that the app knows under their old ones. */
const SCENES: Record<string, string> = {
  CHAT_INPUT: 'chat',
  PERSONA_INPUT: 'persona',
  NICKNAME_INPUT: 'nickname',
};

/** What a text is written for; other names than these three are sent as they are. */
type TextScene = 'CHAT_INPUT' | 'PERSONA_INPUT' | 'NICKNAME_INPUT' | (string & {});

const toRequest = (scene: TextScene) => ({
  groupId: DEFAULT_AUDIT_GROUP_ID,
  scene: Object.hasOwn(SCENES, scene) ? SCENES[scene] : scene,
});

interface TextCheck {
  isApproved: boolean;
  /** The sensitive words that were found. */
  hint: string[];
}

/** Far more than a check takes. */
const SILENCE_MS = 8000;

/**
 * Asks once more when no answer comes. A line that went dead in a tunnel does not say so, and the user
 * would wait a minute for the first request to give up. On a slow line that one may still win.
 */
function insist<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const signal = getSessionSignal();
  let timer: ReturnType<typeof setTimeout>;
  const second = new Promise<Answer>((resolve) => {
    timer = setTimeout(() => {
      // The answer to the first one says how it failed.
      if (!signal.aborted) ask().then(resolve, () => undefined);
    }, SILENCE_MS);
  });
  return Promise.race([ask(), second]).finally(() => clearTimeout(timer));
}

/** Looks for sensitive words. It rejects when it fails: an unchecked text is no approved one. */
export const checkText = (
  text: string,
  scene: TextScene,
  options?: ApiRequestOptions,
): Promise<TextCheck> =>
  insist(() => apiClient.post('/v1/ai/text/check', { text, ...toRequest(scene) }, options));

export const batchCheckText = (texts: string[], scene: TextScene): Promise<unknown> =>
  apiClient.post('/v1/ai/text/batchCheck', {
    contentList: texts.map((text) => ({ text })),
    ...toRequest(scene),
  });

interface ContentReview {
  isApproved: boolean;
  /** Why it was refused. */
  rejectLabels: string[];
}

/** Has a role's whole description read for what it is about. */
export const reviewContent = (content: string, promptKey?: string): Promise<ContentReview> =>
  apiClient.post('/v1/ai/content/review', {
    content,
    promptKey: promptKey || 'role',
    ...toRequest('role'),
  });

/** Lets the AI write a text anew. */
export const optimizeContent = <T = unknown>(
  content: string,
  promptKey: string,
  promptSuffix?: string,
): Promise<T> =>
  apiClient.post<T>('/v1/ai/content/optimize', {
    content,
    promptKey,
    ...(promptSuffix && { promptSuffix }),
  });
