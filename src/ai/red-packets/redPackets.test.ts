import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { redPacketActionSchema } from '@/model';
import { getRedPacketIdToPass, injectRedPacketAction, type RedPacketCampaign } from '.';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn() },
}));

allowLogs('The server has issued no red packet');

const post = jest.mocked(apiClient.post);
const reply = [{ type: 'text', content: 'For you' }];
const activities: RedPacketCampaign[] = [
  { id: 'once', type: 'fixed' },
  { id: 'luck', type: 'random' },
];

const refusal = (status: number, code?: number) =>
  new AxiosError('Refused', undefined, undefined, undefined, {
    status,
    data: { code },
  } as AxiosResponse);

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2026, 4, 1, 23) });
  jest.spyOn(Math, 'random').mockReturnValue(0.09);
  SyncStorage.removeItem(STORAGE_KEYS.RANDOM_RED_PACKET_REACH_MAX_CLAIM_LIMIT_DATE);
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

it('adds the issued red packet to the end of the reply', async () => {
  post.mockResolvedValueOnce({
    id: 'record',
    redPacketId: 'luck',
    redPacketName: 'Luck',
    amount: 5,
    blessing: 'Enjoy',
    currencyType: 'pirra',
    status: 'issued',
    senderId: 'role',
  });
  const { actions, ...flags } = await injectRedPacketAction(reply, 'luck', 'role', 'Mio', 'random');
  expect(actions).toMatchObject([reply[0], { type: 'red_packet', redPacketType: 'random' }]);
  expect(redPacketActionSchema.safeParse(actions[1]).success).toBe(true);
  expect(flags).toEqual({ redPacketMaxClaimLimitReached: false });
});

test.each([
  ['a reached limit', refusal(429, 2603), { redPacketMaxClaimLimitReached: true }],
  ['another reached limit', refusal(429, 2604), { redPacketMaxClaimLimitReached: true }],
  [
    'the end of the campaign',
    refusal(400, 2601),
    { redPacketMaxClaimLimitReached: false, activityNotFound: true },
  ],
  ['too many requests', refusal(429, 1), { redPacketMaxClaimLimitReached: false }],
  ['a server error', refusal(500), { redPacketMaxClaimLimitReached: false }],
])('does not change the reply after %s', async (_, failure, flags) => {
  post.mockRejectedValueOnce(failure);
  const result = await injectRedPacketAction(reply, 'luck', 'role', 'Mio');
  expect(result).toEqual({ actions: reply, ...flags });
  // The refusal of a "fixed" red packet (the default kind) must not stop requests for "random" red
  // packets, such as "luck".
  expect(getRedPacketIdToPass(activities)).toBe('luck');
});

it('does not change the reply when the storage is full', async () => {
  jest.spyOn(SyncStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError');
  });
  post.mockRejectedValueOnce(refusal(429, 2603));
  const { actions } = await injectRedPacketAction(reply, 'luck', 'role', 'Mio', 'random');
  expect(actions).toEqual(reply);
});

it('requests no random red packets until the day after a reached limit', async () => {
  post.mockRejectedValueOnce(refusal(429, 2603));
  await injectRedPacketAction(reply, 'luck', 'role', 'Mio', 'random');
  expect(getRedPacketIdToPass(activities)).toBeUndefined();
  jest.setSystemTime(new Date(2026, 4, 2, 0, 1));
  expect(getRedPacketIdToPass(activities)).toBe('luck');
  jest.mocked(Math.random).mockReturnValue(0.1);
  expect(getRedPacketIdToPass(activities)).toBeUndefined();
  expect(getRedPacketIdToPass(activities.slice(0, 1))).toBeUndefined();
});
