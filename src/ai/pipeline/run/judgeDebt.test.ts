import { judgeDebt, type Attempt, type Debt } from './judgeDebt';

const failed = { isShown: true };
const offline = { isOffline: true };

it.each<[string, Attempt, Debt]>([
  ['has come', { isDone: true, order: 'ended' }, 'settled'],
  ['has come from a role that needs no order', { isDone: true }, 'settled'],
  [
    'is wanted by nobody any more, though it is paid',
    { isDone: true, order: 'ordered' },
    'settled',
  ],
  [
    'was heard in a tab that no longer has the chats',
    { isHandedOver: true, isDone: true },
    'waits',
  ],
  ['was refused as the session ended', { isHandedOver: true, order: 'ended' }, 'waits'],
  ['has to wait for what a picture shows', { isPutOff: true }, 'waits'],
  ['was never asked for, without a network', offline, 'waits'],
  ['failed before it was asked for', failed, 'settled'],
  ['was refused', { order: 'ended', ...failed }, 'settled'],
  ['was refused just before the network went', { order: 'ended', ...offline }, 'settled'],
  ['may be ordered, without a network', { order: 'ordered', ...offline }, 'waits'],
  ['may be ordered, and the user can try again', { order: 'ordered', ...failed }, 'rests'],
  ['may be ordered, and nobody was told', { order: 'ordered' }, 'waits'],
  ['is being written, without a network', { order: 'submitted', ...offline }, 'waits'],
  ['is being written for longer than anybody waits', { order: 'submitted', ...failed }, 'waits'],
])('an answer that %s', (_, attempt, debt) => {
  expect(judgeDebt(attempt)).toBe(debt);
});
