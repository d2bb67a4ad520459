import { z } from 'zod';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';

/** Phrases that this backend rejects, for testing. All other texts are accepted. */
const REJECTED_PHRASES = /forbidden word|違禁詞|违禁词/gi;

/**
 * Phrases for testing. The review of roles (`/v1/ai/content/review`) rejects them, but the check of
 * single texts (`/v1/ai/text/check`) accepts them.
 */
const PHRASES_REJECTED_IN_ROLES = /unsuitable role|不合適的角色|不合适的角色/gi;

/** The maximum length is this high because the app checks all memories of a role as one text. */
const moderatedTextSchema = z.string().max(200_000);

/**
 * Returns the matching phrases exactly as they appear in the text, so that the app can remove them.
 */
const findMatches = (content: string, phrases: RegExp) => [...new Set(content.match(phrases))];

export function checkText(content: string) {
  const hint = findMatches(content, REJECTED_PHRASES);
  return { isApproved: hint.length === 0, hint };
}

export const createModerationRoutes = (): Route[] => [
  createAuthenticatedRoute('POST', '/v1/ai/text/check', (request) =>
    checkText(request.body(z.object({ text: moderatedTextSchema })).text),
  ),
  createAuthenticatedRoute('POST', '/v1/ai/text/batchCheck', (request) => {
    const schema = z.object({ contentList: z.array(z.object({ text: moderatedTextSchema })) });
    const { contentList } = request.body(schema);
    return { results: contentList.map((item) => checkText(item.text)) };
  }),
  createAuthenticatedRoute('POST', '/v1/ai/content/review', (request) => {
    const { content } = request.body(z.object({ content: moderatedTextSchema }));
    const rejectLabels = findMatches(content, PHRASES_REJECTED_IN_ROLES);
    return { isApproved: rejectLabels.length === 0, rejectLabels };
  }),
  createAuthenticatedRoute('POST', '/v1/ai/content/optimize', (request) =>
    request.body(z.object({ content: moderatedTextSchema })),
  ),
  createAuthenticatedRoute('POST', '/v1/ai/image/check', () => ({ success: true })),
];
