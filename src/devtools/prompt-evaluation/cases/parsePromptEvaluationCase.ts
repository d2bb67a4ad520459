import type { LimitedActionKind, PendingMomentEvent } from '@/ai';
import type { Contact, MomentItem, UserProfile } from '@/model';
import { FieldReader, isCount } from './FieldReader';
import type { PromptEvaluationCase } from './PromptEvaluationCase';
import { readMessages } from './readMessages';

const MAX_MEMORY_COUNT = 100;
const DEFAULT_MEMORY_COUNT = 10;
const MAX_REPEAT = 5;

const EVENT_TYPES: readonly unknown[] = [
  'new_moment',
  'moment_like',
  'moment_comment',
] satisfies PendingMomentEvent['type'][];

function readEvent(event: FieldReader): PendingMomentEvent {
  if (!EVENT_TYPES.includes(event.fields.type)) event.refuse('type', '不支援');
  event.text('momentId');
  return event.fields as unknown as PendingMomentEvent;
}

/**
 * Completes a case with its defaults, or throws what is wrong with it. The records of role, user
 * and moments go to the prompt as they are.
 */
export function parsePromptEvaluationCase(value: unknown, path = 'case'): PromptEvaluationCase {
  const given = new FieldReader(value, path);
  const id = given.text('id');
  const name = given.text('name');
  const contact = given.object('contact');
  const profile = given.object('profile');
  contact.text('id');
  contact.text('name');
  profile.text('id');
  const settings = given.object('settings', {});
  const rateLimitedTypes = settings.texts('rateLimitedTypes') as LimitedActionKind[];
  const moments = given.list('moments') as MomentItem[] | undefined;
  const stickers = given.objects('stickers', (sticker) => ({
    id: sticker.text('id'),
    name: sticker.text('name'),
  }));
  const { memoryCount } = contact.fields;

  return {
    id,
    name,
    description: given.optionalText('description'),
    contact: contact.fields as unknown as Contact,
    profile: { ...profile.fields, avatar: profile.fields.avatar ?? '' } as UserProfile,
    messages: readMessages(given.fields.messages, id),
    moments,
    stickers,
    settings: {
      memoryCount: settings.count(
        'memoryCount',
        MAX_MEMORY_COUNT,
        isCount(memoryCount, MAX_MEMORY_COUNT) ? memoryCount : DEFAULT_MEMORY_COUNT,
      ),
      isAsyncTurn: settings.flag('isAsyncTurn'),
      pendingEvents: settings.objects('pendingEvents', readEvent),
      rateLimitedTypes,
      isFirstAsyncTurnToday: settings.flag('isFirstAsyncTurnToday'),
      extraContext: settings.optionalText('extraContext'),
      routingKey: settings.optionalText('routingKey'),
      repeat: settings.count('repeat', MAX_REPEAT, 1),
      repairInvalidResponse: settings.flag('repairInvalidResponse'),
    },
  };
}
