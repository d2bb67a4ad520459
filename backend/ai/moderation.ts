import { z } from 'zod';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

/** The only words that this backend objects to, so that a refusal can be seen. */
const refusedWords = /forbidden word|違禁詞|违禁词/gi;

const text = z.string().max(50_000);

export function checkText(content: string) {
  // As they stand in the text, since the app takes them out of it.
  const hint = [...new Set(content.match(refusedWords))];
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
    const { isApproved, hint } = checkText(request.body(z.object({ content: text })).content);
    return { isApproved, rejectLabels: hint };
  }),
  userRoute('POST', '/v1/ai/content/optimize', (request) =>
    request.body(z.object({ content: text })),
  ),
  userRoute('POST', '/v1/ai/image/check', () => ({ success: true })),
];
