import type { LocalMessage, MessageRole } from '@/model';
import { FieldReader } from './FieldReader';

const ROLES: readonly unknown[] = ['user', 'assistant', 'system'] satisfies MessageRole[];
const FIRST_MESSAGE_AT = 1_700_000_000_000;

const isRole = (value: unknown): value is MessageRole => ROLES.includes(value);

function readMessage(value: unknown, at: number, caseId: string): LocalMessage {
  const message = new FieldReader(value, `messages[${at}]`);
  const { id, role, content, createdAt } = message.fields;
  return {
    ...message.fields,
    id: typeof id === 'string' && id ? id : `${caseId}-message-${at + 1}`,
    role: isRole(role) ? role : message.refuse('role', '必須是 user、assistant 或 system'),
    content: typeof content === 'string' ? content : message.refuse('content', '必須是字串'),
    createdAt: typeof createdAt === 'number' ? createdAt : FIRST_MESSAGE_AT + at,
  };
}

/** The chat history of a case; ids and times that it lacks are made up. */
export function readMessages(value: unknown, caseId: string): LocalMessage[] {
  if (!Array.isArray(value) || value.length === 0) throw new Error('messages 至少需要一筆訊息');
  const messages = value.map((message, at) => readMessage(message, at, caseId));
  if (!messages.some(({ role }) => role === 'user')) {
    throw new Error('messages 至少需要一筆 user 訊息');
  }
  return messages;
}
