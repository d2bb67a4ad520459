import { parsePromptEvaluationCase } from './parsePromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

/**
 * Replaces the case whose id is `openedId`, or adds a case if there is none with this id. Throws an
 * error with a message for the user if the JSON is invalid, or if another case has the same id.
 */
export function replaceOrAddPromptEvaluationCase(
  cases: PromptEvaluationCase[],
  json: string,
  openedId: string,
): PromptEvaluationCase[] {
  const editedCase = parsePromptEvaluationCase(JSON.parse(json));
  const index = cases.findIndex(({ id }) => id === openedId);
  if (cases.some(({ id }, at) => id === editedCase.id && at !== index)) {
    throw new Error(`測試集 id 已存在：${editedCase.id}`);
  }
  return index < 0
    ? [...cases, editedCase]
    : cases.map((testCase, at) => (at === index ? editedCase : testCase));
}

/** Copies a case, with new ids for the role, the user and the messages. */
export function copyPromptEvaluationCase(original: PromptEvaluationCase): PromptEvaluationCase {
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
