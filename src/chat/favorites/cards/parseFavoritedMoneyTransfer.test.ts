import { logger } from '@/core/diagnostics';
import { parseFavoritedMoneyTransfer } from './parseFavoritedMoneyTransfer';

const user = { id: 'anna', uid2: 'anna-linked' };
const read = (role: 'user' | 'assistant', senderId: string | undefined, content: object) =>
  parseFavoritedMoneyTransfer({ role, senderId, content: JSON.stringify(content) }, user);

it.each([
  ['a role that has paid', 'assistant', 'mika', 'mika', true],
  ['a role that was paid', 'assistant', 'mika', 'anna', false],
  ['a role whose id is unknown', 'assistant', undefined, 'mika', true],
  ['the user', 'user', 'anna', 'anna', true],
  ['the user with the linked account', 'user', 'anna', 'anna-linked', true],
  ['the user, paid by a role', 'user', 'anna', 'mika', false],
  ['the user, without a payer', 'user', 'anna', undefined, true],
] as const)(
  'knows whether the sender has paid: %s',
  (_, role, senderId, transferRoleId, hasPaid) => {
    expect(read(role, senderId, { transferRoleId }).hasSenderPaid).toBe(hasPaid);
  },
);

it.each([
  [{ amount: 1, status: 'EXPIRED', note: 'Tea' }, '0.01', 'rejected', 'Tea'],
  [{}, '0.00', 'received', ''],
  [{ amount: 'much', status: 'pending', note: 7 }, '0.00', 'pending', ''],
])('reads %j', (content, amount, status, note) => {
  expect(read('user', 'anna', content)).toMatchObject({ amount, status, note });
});

it('returns default values for invalid content, and does not log the content', () => {
  const log = jest.spyOn(logger, 'error').mockImplementation();
  const transfer = parseFavoritedMoneyTransfer({ role: 'user', content: 'our secret' }, user);
  expect(transfer).toMatchObject({ amount: '0.00', status: 'received' });
  expect(JSON.stringify(log.mock.calls)).not.toContain('secret');
});
