import type { PendingMomentEvent, RoleActionKindWithDailyLimit } from '@/ai';
import type { Contact, LocalMessage, MessageSenderType, MomentItem, UserProfile } from '@/model';
import { isPositiveIntegerUpTo, JsonFieldReader } from './JsonFieldReader';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

const MAX_MEMORY_COUNT = 100;
const DEFAULT_MEMORY_COUNT = 10;
const MAX_REPEAT_COUNT = 5;

const MOMENT_EVENT_TYPES: readonly unknown[] = [
  'new_moment',
  'moment_like',
  'moment_comment',
] satisfies PendingMomentEvent['type'][];

function readMomentEvent(event: JsonFieldReader): PendingMomentEvent {
  if (!MOMENT_EVENT_TYPES.includes(event.fields.type)) event.refuse('type', '不支援');
  event.text('momentId');
  return event.fields as unknown as PendingMomentEvent;
}

const MESSAGE_SENDER_TYPES: readonly unknown[] = [
  'user',
  'assistant',
  'system',
] satisfies MessageSenderType[];

const FIRST_MESSAGE_TIME = 1_700_000_000_000;

const isMessageSenderType = (value: unknown): value is MessageSenderType =>
  MESSAGE_SENDER_TYPES.includes(value);

function readMessage(value: unknown, at: number, caseId: string): LocalMessage {
  const message = new JsonFieldReader(value, `messages[${at}]`);
  const { id, role, content, createdAt } = message.fields;
  return {
    ...message.fields,
    id: typeof id === 'string' && id ? id : `${caseId}-message-${at + 1}`,
    role: isMessageSenderType(role)
      ? role
      : message.refuse('role', '必須是 user、assistant 或 system'),
    content: typeof content === 'string' ? content : message.refuse('content', '必須是字串'),
    createdAt: typeof createdAt === 'number' ? createdAt : FIRST_MESSAGE_TIME + at,
  };
}

/** Reads the chat history of a case. Adds missing ids and times. */
function readMessages(value: unknown, caseId: string): LocalMessage[] {
  if (!Array.isArray(value) || value.length === 0) throw new Error('messages 至少需要一筆訊息');
  const messages = value.map((message, at) => readMessage(message, at, caseId));
  if (!messages.some(({ role }) => role === 'user')) {
    throw new Error('messages 至少需要一筆 user 訊息');
  }
  return messages;
}

/**
 * Adds default values to a test case. Throws an error with a message for the user if the case is
 * invalid. Most fields of the role, the user and the moments are not checked, because they are only
 * inserted into the prompt.
 */
export function parsePromptEvaluationCase(value: unknown, path = 'case'): PromptEvaluationCase {
  const reader = new JsonFieldReader(value, path);
  const id = reader.text('id');
  const name = reader.text('name');
  const contact = reader.object('contact');
  const profile = reader.object('profile');
  contact.text('id');
  contact.text('name');
  profile.text('id');
  const settings = reader.object('settings', {});
  const rateLimitedTypes = settings.texts('rateLimitedTypes') as RoleActionKindWithDailyLimit[];
  const moments = reader.list('moments') as MomentItem[] | undefined;
  const stickers = reader.objects('stickers', (sticker) => ({
    id: sticker.text('id'),
    name: sticker.text('name'),
  }));
  const { memoryCount } = contact.fields;

  return {
    id,
    name,
    description: reader.optionalText('description'),
    contact: contact.fields as unknown as Contact,
    profile: { ...profile.fields, avatar: profile.fields.avatar ?? '' } as UserProfile,
    messages: readMessages(reader.fields.messages, id),
    moments,
    stickers,
    settings: {
      memoryCount: settings.count(
        'memoryCount',
        MAX_MEMORY_COUNT,
        isPositiveIntegerUpTo(memoryCount, MAX_MEMORY_COUNT) ? memoryCount : DEFAULT_MEMORY_COUNT,
      ),
      isAsyncTurn: settings.flag('isAsyncTurn'),
      pendingEvents: settings.objects('pendingEvents', readMomentEvent),
      rateLimitedTypes,
      isFirstAsyncTurnToday: settings.flag('isFirstAsyncTurnToday'),
      extraContext: settings.optionalText('extraContext'),
      routingKey: settings.optionalText('routingKey'),
      repeat: settings.count('repeat', MAX_REPEAT_COUNT, 1),
      repairInvalidResponse: settings.flag('repairInvalidResponse'),
    },
  };
}
