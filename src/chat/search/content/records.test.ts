import type { LocalMessage } from '@/model';
import { getChatGiftRecords } from './giftRecords';
import { getChatTransferRecords } from './transferRecords';

const message = (id: string, content: object): LocalMessage => ({
  id,
  role: 'assistant',
  content: JSON.stringify(content),
  createdAt: Number(id),
});

describe('transfers', () => {
  const transfer = (at: number, status: string, changes: object = {}) =>
    message(`${at}`, { type: 'transfer', id: 't', amount: 1050, status, ...changes });

  it('merges all messages about a transfer into its current state', () => {
    const [record, ...others] = getChatTransferRecords([
      transfer(3, 'pending'),
      transfer(2, 'received', { responseTime: 2 }),
      transfer(1, 'pending', { note: 'Noodles', transferRoleId: 'noa', transferTime: 1 }),
    ]);
    expect(others).toEqual([]);
    expect(record).toMatchObject({
      message: { id: '1' },
      actionUpdatedAt: 2,
      action: {
        status: 'received',
        note: 'Noodles',
        transferRoleId: 'noa',
        transferTime: 1,
        responseTime: 2,
      },
    });
  });

  it('lists the newest first, and skips everything that is not a valid transfer', () => {
    const records = getChatTransferRecords([
      transfer(1, 'expired', { id: 'old' }),
      transfer(2, 'received', { id: 'late', transferTime: 9 }),
      transfer(3, 'pending', { id: 'new' }),
      transfer(4, 'lost', { id: 'odd' }),
      transfer(5, 'pending', { id: 'free', amount: '12' }),
      message('6', { type: 'text', content: 'transfer' }),
    ]);
    expect(records.map(({ action }) => action.id)).toEqual(['late', 'new', 'old']);
  });
});

describe('gifts', () => {
  const gift = (at: number, giftAction: string | undefined, entry = 'e', productCode = 'rose') =>
    message(`${at}`, { type: 'gift', productCode, giftAction, cabinetEntryId: entry });

  test.each([
    ['sent and opened', [gift(1, 'send'), gift(2, 'open')], '1'],
    ['opened, with an older date than sent', [gift(1, 'open'), gift(2, 'send')], '2'],
    ['opened twice, without the message that sent it', [gift(1, 'open'), gift(2, 'open')], '1'],
    ['sent twice', [gift(1, 'send'), gift(2, undefined)], '2 1'],
    ['without a cabinet entry', [gift(1, 'send', ''), gift(2, 'open', '')], '2 1'],
    ['two gifts with one cabinet entry', [gift(1, 'send'), gift(2, 'open', 'e', 'villa')], '2 1'],
    [
      'with an invalid action or without a product code',
      [gift(1, 'lost'), gift(2, 'send', 'e', '')],
      '',
    ],
  ])('lists gifts: %s', (_, messages, ids) => {
    const records = getChatGiftRecords(messages);
    expect(records.map((record) => record.message.id).join(' ')).toBe(ids);
  });
});
