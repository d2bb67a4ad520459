import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import type { RedPacketActivity } from '@/ai/red-packets';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import { fixedRedPacketTriggerAtom, store } from '@/core/state';
import { useFixedRedPacket } from './useFixedRedPacket';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn() },
}));

const spring: RedPacketActivity = { id: 'spring', type: 'fixed' };
const autumn: RedPacketActivity = { id: 'autumn', type: 'fixed' };
const luck: RedPacketActivity = { id: 'luck', type: 'random' };

const START = { turns: 0, redPacketMaxClaimLimitReached: false };
const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

/** Opens a chat and tells which packets its role was asked for. */
async function openChat(isGiven = true): Promise<string[]> {
  const asked: string[] = [];
  const trigger = (id: string) => {
    asked.push(id);
    if (isGiven) store.set(fixedRedPacketTriggerAtom, { ...START, triggedRedPacketActivityId: id });
  };
  const contact = { id: 'noa', name: 'Noa' };
  const { rerender, unmount } = renderHook(() => useFixedRedPacket(trigger, contact), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  rerender({});
  unmount();
  return asked;
}

/** Starts the app anew while these campaigns run. */
function startApp(...items: RedPacketActivity[]): void {
  queryClient.clear();
  jest.mocked(apiClient.get).mockResolvedValue({ items });
}

beforeEach(() => {
  queryClient.setDefaultOptions({ queries: { retry: false } });
  store.set(fixedRedPacketTriggerAtom, START);
});
afterAll(() => queryClient.clear());

it('asks the first role for the packet, once for each campaign', async () => {
  startApp(luck, spring);
  expect(await openChat()).toEqual(['spring']);
  expect(await openChat()).toEqual([]);
  startApp(autumn);
  expect(await openChat()).toEqual(['autumn']);
});

it('tries again in the next chat when no packet came', async () => {
  startApp(spring);
  expect(await openChat(false)).toEqual(['spring']);
  expect(await openChat()).toEqual(['spring']);
});

it('asks again for the campaigns after a failure, and remembers what was given', async () => {
  startApp(spring);
  expect(await openChat()).toEqual(['spring']);
  startApp(spring, luck);
  jest.mocked(apiClient.get).mockRejectedValueOnce(new Error('down'));
  expect(await openChat()).toEqual([]);
  expect(await openChat()).toEqual([]);
  expect(store.get(fixedRedPacketTriggerAtom).triggedRedPacketActivityId).toBe('spring');
  startApp(autumn);
  jest.mocked(apiClient.get).mockRejectedValueOnce(new Error('down'));
  expect([await openChat(), await openChat()]).toEqual([[], ['autumn']]);
});

it('asks for nothing past the limit, until no campaign runs any more', async () => {
  store.set(fixedRedPacketTriggerAtom, { ...START, redPacketMaxClaimLimitReached: true });
  startApp(spring);
  expect(await openChat()).toEqual([]);
  startApp(luck);
  expect(await openChat()).toEqual([]);
  expect(store.get(fixedRedPacketTriggerAtom)).toEqual(START);
  startApp(spring);
  expect(await openChat()).toEqual(['spring']);
});
