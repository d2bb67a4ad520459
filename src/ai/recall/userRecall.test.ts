import type { LocalMessage } from '@/model';
import {
  getAssistantIdsToDiscardOnUserRecall,
  resolveUserRecallState,
} from '../pipeline/run/repliesToRecalledMessages';
import {
  buildRecalledMessageAction,
  buildRecallReactionPrompt,
  getRecallEligibility,
  parseUserRecalledMessageAction,
} from './userRecall';

const message = (content: unknown, changes: Partial<LocalMessage> = {}): LocalMessage => ({
  id: 'm',
  role: 'user',
  content: typeof content === 'string' ? content : JSON.stringify(content),
  createdAt: 0,
  ...changes,
});
const sticker = { type: 'sticker', id: 's', name: 'cat' };
const voice = (status?: string) => ({ type: 'user_voice', url: 'a', duration: 1, status });

it.each<[string, LocalMessage, number, string]>([
  ['plain text', message('hi'), 120_000, 'ok'],
  ['a number', message('42'), 0, 'ok'],
  ['text after more than two minutes', message('hi'), 120_001, 'expired'],
  ['a sticker', message(sticker), 0, 'ok'],
  ['an old recording without a status', message(voice()), 0, 'ok'],
  ['a recording that was not recognized', message(voice('failed')), 0, 'processing'],
  ['a transfer', message({ type: 'transfer', amount: 1 }), 0, 'unsupported_type'],
  ['a list', message('[1]'), 0, 'unsupported_type'],
  ['a recalled message', message({ type: 'recalled_message' }), 0, 'already_recalled'],
  [
    'a message with the recall flag of the server',
    message('hi', { isRecalled: true }),
    0,
    'already_recalled',
  ],
  ["a role's message", message('hi', { role: 'assistant' }), 0, 'not_user_message'],
])('returns whether the user can recall %s, and why not', (_, taken, now, reason) => {
  expect(getRecallEligibility(taken, now)).toMatchObject({ reason, canRecall: reason === 'ok' });
});

it('keeps the original content, but only shows it to a role that had read it', () => {
  const quoting = { type: 'text', content: 'hi', quotedMessage: { id: 'q' }, groupSenderId: 'x' };
  const action = buildRecalledMessageAction({
    message: message(quoting),
    recallState: 'seen',
    recalledAt: 5,
  })!;
  expect(action).toEqual({
    type: 'recalled_message',
    originalType: 'text',
    originalPayload: { type: 'text', content: 'hi', quotedMessage: { id: 'q' } },
    recallState: 'seen',
    recalledAt: 5,
  });
  expect(parseUserRecalledMessageAction(message(action))).toEqual(action);
  expect(buildRecallReactionPrompt(action)).toContain('hi');
  expect(buildRecallReactionPrompt({ ...action, recallState: 'unseen' })).not.toContain('hi');
});

it('assumes that the role had read a message that was recalled on another device', () => {
  const recalledElsewhere = message(sticker, { isRecalled: true, createdAt: 7 });
  expect(parseUserRecalledMessageAction(recalledElsewhere)).toMatchObject({
    originalPayload: sticker,
    recallState: 'seen',
    recalledAt: 7,
  });
});

const chat = [
  message('1', { id: 'u1' }),
  message('a', { id: 'a1', role: 'assistant', replyToUserMessageId: 'u1' }),
  message('2', { id: 'u2' }),
  message('b', { id: 'a2', role: 'assistant' }),
];

it.each([
  ['u1', 0.99, 'seen'],
  ['u2', 0.59, 'seen'],
  ['u2', 0.6, 'unseen'],
])(
  'decides whether the role had read %s, for the random number %d',
  (id, randomNumber, recallState) => {
    expect(resolveUserRecallState(chat, id, () => randomNumber)).toMatchObject({ recallState });
  },
);

it.each([
  ['u1', 'unseen', ['a1']],
  ['u2', 'unseen', ['a2', 'a3']],
  ['u2', 'seen', []],
] as const)(
  'returns the replies to discard when %s is recalled while %s',
  (userMessageId, recallState, ids) => {
    const pendingBatch = { triggerUserMessageId: 'u2', messageIds: ['a2', 'a3'] };
    const recall = { messages: chat, userMessageId, recallState, pendingBatch };
    expect(getAssistantIdsToDiscardOnUserRecall(recall)).toEqual(ids);
  },
);
