import type { Contact } from '@/model';
import type { RoleAction } from '../../reply/replyAction';
import { getRateLimitedTypes, syncRecalledCountFromHistory } from './dailyLimits';
import { processAndCountActions } from './processAndCountActions';

const role = (fields: Partial<Contact> = {}): Contact => ({ id: 'role', name: 'Mio', ...fields });
const said = { type: 'text', content: 'I like you' };
const recall = {
  type: 'recalled_message',
  source: 'assistant_generated',
  originalType: 'text',
  originalPayload: said,
  innerThoughts: ['oh no', 'too fast'],
};
const transfer = { type: 'transfer', amount: 5 };
const many = (action: RoleAction, count: number) => Array<RoleAction>(count).fill(action);

beforeEach(() => {
  localStorage.clear();
  jest.useFakeTimers({ now: new Date(2026, 0, 5, 12) });
});
afterEach(() => jest.useRealTimers());

it('limits how often a role sends transfers and nudges per day', () => {
  expect(processAndCountActions(many(transfer, 21), role())).toHaveLength(20);
  expect(processAndCountActions(many({ type: 'tap' }, 11), role())).toHaveLength(10);
  expect(getRateLimitedTypes('role')).toEqual(new Set(['transfer', 'tap']));
  expect(getRateLimitedTypes('other')).toEqual(new Set());
  jest.setSystemTime(new Date(2026, 0, 6, 0, 0));
  expect(processAndCountActions([transfer], role())).toEqual([transfer]);
});

it('removes no actions if the counts cannot be stored', () => {
  const full = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  expect(processAndCountActions([said, transfer], role())).toEqual([said, transfer]);
  full.mockRestore();
});

it('lets a role recall only one message per day, and keeps the others', () => {
  const untellable = { ...recall, innerThoughts: ['删掉'] };
  expect(processAndCountActions([untellable, recall, recall], role())).toEqual([
    said,
    recall,
    said,
  ]);
});

it('counts messages that were recalled on another device today', () => {
  const message = (id: string, createdAt: number) => ({
    id,
    role: 'assistant' as const,
    content: JSON.stringify(recall),
    createdAt,
  });
  syncRecalledCountFromHistory('role', [message('a', new Date(2026, 0, 4).getTime())]);
  expect(getRateLimitedTypes('role').has('recalled')).toBe(false);
  syncRecalledCountFromHistory('role', [message('b', Date.now())]);
  expect(getRateLimitedTypes('role').has('recalled')).toBe(true);
});

it.each<[RoleAction, Partial<Contact>]>([
  [{ type: 'red_packet' }, {}],
  [{ type: 'transfer', amount: 0 }, {}],
  [transfer, { allowTransfer: false }],
  [{ type: 'tap' }, { pokeFrequency: 'never' }],
  [{ type: 'sticker', id: 's' }, { stickersFrequency: 'never' }],
])('removes %j from a reply of a role with %j', (action, settings) => {
  expect(processAndCountActions([action], role(settings))).toEqual([]);
  expect(getRateLimitedTypes('role').size).toBe(0);
});
