import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import type { RedPacketCampaign } from '@/ai/red-packets';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import { useFixedRedPacket } from './useFixedRedPacket';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn() },
}));

const spring: RedPacketCampaign = { id: 'spring', type: 'fixed' };
const autumn: RedPacketCampaign = { id: 'autumn', type: 'fixed' };
const randomActivity: RedPacketCampaign = { id: 'luck', type: 'random' };

const START = { turns: 0, redPacketMaxClaimLimitReached: false };
const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

/**
 * Opens a chat. Resolves to the ids of the campaigns for which the chat has requested a red packet.
 */
async function openChat(isGiven = true): Promise<string[]> {
  const requestedIds: string[] = [];
  const trigger = (id: string) => {
    requestedIds.push(id);
    if (isGiven)
      atomStore.set(fixedRedPacketTriggerAtom, { ...START, triggedRedPacketActivityId: id });
  };
  const contact = { id: 'noa', name: 'Noa' };
  const { rerender, unmount } = renderHook(() => useFixedRedPacket(trigger, contact), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  rerender({});
  unmount();
  return requestedIds;
}

/** Simulates a start of the app while the given campaigns are running. */
function startApp(...items: RedPacketCampaign[]): void {
  queryClient.clear();
  jest.mocked(apiClient.get).mockResolvedValue({ items });
}

beforeEach(() => {
  queryClient.setDefaultOptions({ queries: { retry: false } });
  atomStore.set(fixedRedPacketTriggerAtom, START);
});
afterAll(() => queryClient.clear());

it('has the first role send the red packet, once per campaign', async () => {
  startApp(randomActivity, spring);
  expect(await openChat()).toEqual(['spring']);
  expect(await openChat()).toEqual([]);
  startApp(autumn);
  expect(await openChat()).toEqual(['autumn']);
});

it('tries again in the next chat if no red packet was sent', async () => {
  startApp(spring);
  expect(await openChat(false)).toEqual(['spring']);
  expect(await openChat()).toEqual(['spring']);
});

it('sends at most one request for each opened chat, even if another campaign begins', async () => {
  startApp(spring);
  const requestRedPacket = jest.fn();
  const contact = { id: 'noa', name: 'Noa' };
  const { rerender } = renderHook(() => useFixedRedPacket(requestRedPacket, contact), { wrapper });
  await waitFor(() => expect(requestRedPacket).toHaveBeenCalledTimes(1));
  jest.mocked(apiClient.get).mockResolvedValue({ items: [autumn] });
  await act(() => queryClient.invalidateQueries());
  rerender({});
  expect(requestRedPacket.mock.calls).toEqual([['spring']]);
});

it('also requests a red packet for a campaign that begins while the chat is open', async () => {
  startApp(randomActivity);
  const requestRedPacket = jest.fn();
  const contact = { id: 'noa', name: 'Noa' };
  renderHook(() => useFixedRedPacket(requestRedPacket, contact), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  jest.mocked(apiClient.get).mockResolvedValue({ items: [spring] });
  await act(() => queryClient.invalidateQueries());
  await waitFor(() => expect(requestRedPacket.mock.calls).toEqual([['spring']]));
});

it('fetches the campaigns again after a failure, and does not send a red packet twice', async () => {
  startApp(spring);
  expect(await openChat()).toEqual(['spring']);
  startApp(spring, randomActivity);
  jest.mocked(apiClient.get).mockRejectedValueOnce(new Error('down'));
  expect(await openChat()).toEqual([]);
  expect(await openChat()).toEqual([]);
  expect(atomStore.get(fixedRedPacketTriggerAtom).triggedRedPacketActivityId).toBe('spring');
  startApp(autumn);
  jest.mocked(apiClient.get).mockRejectedValueOnce(new Error('down'));
  expect([await openChat(), await openChat()]).toEqual([[], ['autumn']]);
});

it('sends nothing after the limit was reached, until all campaigns have ended', async () => {
  atomStore.set(fixedRedPacketTriggerAtom, { ...START, redPacketMaxClaimLimitReached: true });
  startApp(spring);
  expect(await openChat()).toEqual([]);
  startApp(randomActivity);
  expect(await openChat()).toEqual([]);
  expect(atomStore.get(fixedRedPacketTriggerAtom)).toEqual(START);
  startApp(spring);
  expect(await openChat()).toEqual(['spring']);
});
