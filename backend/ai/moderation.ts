import { z } from 'zod';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

/** The only words that this backend objects to, so that a refusal can be seen. */
const refusedWords = /forbidden word|違禁詞|违禁词/gi;

/** What makes a whole role unfit, though each of its words may stand. */
const refusedRoles = /unsuitable role|不合適的角色|不合适的角色/gi;

/** Some hundred long memories are looked at in one piece. */
const text = z.string().max(200_000);

/** The phrases as they stand in the text, since the app takes them out of it. */
const findPhrases = (content: string, phrases: RegExp) => [...new Set(content.match(phrases))];

export function checkText(content: string) {
  const hint = findPhrases(content, refusedWords);
  return { isApproved: hint.length === 0, hint };
}

export const moderationRoutes = (): Route[] => [
  userRoute('POST', '/v1/ai/text/check', (request) =>
    checkText(request.body(z.object({ text })).text),
  ),
  userRoute('POST', '/v1/ai/text/batchCheck', (request) => {
    const { contentList } = request.body(z.object({ contentList: z.array(z.object({ text })) }));
    return { results: contentList.map((item) => checkText(item.text)) };
  }),
  userRoute('POST', '/v1/ai/content/review', (request) => {
    const { content } = request.body(z.object({ content: text }));
    const rejectLabels = findPhrases(content, refusedRoles);
    return { isApproved: rejectLabels.length === 0, rejectLabels };
  }),
  userRoute('POST', '/v1/ai/content/optimize', (request) =>
    request.body(z.object({ content: text })),
  ),
  userRoute('POST', '/v1/ai/image/check', () => ({ success: true })),
];
