import { apiClient } from '../api';
import { getAssets, getAvailableCallMinutes, getBillsList, type AccountBalance } from '.';

jest.mock('../api', () => ({ apiClient: { get: jest.fn() } }));
const get = jest.mocked(apiClient.get);

test.each([
  [{ asset: { balance: 30, timedBalance: 20 } }, { balance: 50, timedBalance: 20 }],
  [{ asset: { timedBalance: 5, callMinutesBalance: 1 } }, { balance: 5, callMinutesBalance: 1 }],
  [{}, { balance: 0 }],
])('the balance of %j includes the expiring part', async (sent, asset) => {
  get.mockResolvedValue(sent);
  expect((await getAssets()).asset).toMatchObject(asset);
});

test('an empty response is not a balance of 0', async () => {
  get.mockResolvedValue('');
  await expect(getAssets()).rejects.toThrow('empty');
});

const day = (date: string, callMinutesTotal: number, callMinutesUsed: number) => ({
  date,
  callMinutesTotal,
  callMinutesUsed,
});

test.each<[Partial<AccountBalance> | undefined, number]>([
  [undefined, 0],
  [{ dailyAssets: [] }, 0],
  [{ callMinutesBalance: 4, dailyAssets: [day('2026-03-02', 9, 2), day('2026-03-01', 50, 0)] }, 11],
  [{ callMinutesBalance: 4, dailyAssets: [day('2026-02-28', 50, 0), day('2026-03-01', 5, 8)] }, 4],
  [{ callMinutesBalance: -3, dailyAssets: [day('2026-03-01', 5, 1), day('2026-03-01', 50, 0)] }, 4],
])('%j has %i remaining call minutes', (asset, minutes) => {
  expect(getAvailableCallMinutes(asset)).toBe(minutes);
});

test('the dates of bills are parsed', async () => {
  const createdAt = '2026-03-01T08:00:00.000Z';
  const bill = { id: 'b', title: 'Gift', amount: -5, createdAt, updatedAt: Date.parse(createdAt) };
  get.mockResolvedValue({ items: [bill], hasMore: true, loadMoreKey: 'k' });
  const time = new Date(createdAt);
  expect(await getBillsList({ limit: 20 })).toEqual({
    items: [{ ...bill, createdAt: time, updatedAt: time }],
    hasMore: true,
    loadMoreKey: 'k',
  });
});
