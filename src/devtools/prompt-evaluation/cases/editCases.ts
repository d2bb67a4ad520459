import { parsePromptEvaluationCase } from './parsePromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

/**
 * Takes over a case that was written as JSON. It keeps the place of the one that was opened for it,
 * although its id may be another; a new one comes last.
 */
export function putCase(
  cases: PromptEvaluationCase[],
  json: string,
  openedId: string,
): PromptEvaluationCase[] {
  const written = parsePromptEvaluationCase(JSON.parse(json));
  const place = cases.findIndex(({ id }) => id === openedId);
  if (cases.some(({ id }, at) => id === written.id && at !== place)) {
    throw new Error(`測試集 id 已存在：${written.id}`);
  }
  return place < 0
    ? [...cases, written]
    : cases.map((testCase, at) => (at === place ? written : testCase));
}

/** A copy whose role, user and messages are its own. */
export function copyCase(original: PromptEvaluationCase): PromptEvaluationCase {
  const suffix = `-copy-${Date.now()}`;
  const id = original.id + suffix;
  const { contact, profile, messages } = original;
  return {
    ...original,
    id,
    name: `${original.name} 副本`,
    contact: { ...contact, id: contact.id + suffix },
    profile: { ...profile, id: profile.id + suffix },
    messages: messages.map((message, at) => ({ ...message, id: `${id}-message-${at + 1}` })),
  };
}
