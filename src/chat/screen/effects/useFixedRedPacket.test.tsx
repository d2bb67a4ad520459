import { renderHook } from '@testing-library/react-native';
import type { RedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, store } from '@/core/state';
import { useFixedRedPacket } from './useFixedRedPacket';

const mockRead = { activities: [] as RedPacketActivity[], isFetched: false };
jest.mock('../../session/replies/redPacketActivities', () => ({
  useRedPacketActivities: () => mockRead,
}));

const spring: RedPacketActivity = { id: 'spring', type: 'fixed' };
const autumn: RedPacketActivity = { id: 'autumn', type: 'fixed' };
const luck: RedPacketActivity = { id: 'luck', type: 'random' };

const START = { turns: 0, redPacketMaxClaimLimitReached: false };

/** Opens a chat and tells which packets its role was asked for. */
function openChat(activities: RedPacketActivity[], isGiven = true): string[] {
  const asked: string[] = [];
  const trigger = (id: string) => {
    asked.push(id);
    if (isGiven) store.set(fixedRedPacketTriggerAtom, { ...START, triggedRedPacketActivityId: id });
  };
  const contact = { id: 'noa', name: 'Noa' };
  Object.assign(mockRead, { activities: [], isFetched: false });
  const { rerender, unmount } = renderHook(() => useFixedRedPacket(trigger, contact));
  Object.assign(mockRead, { activities, isFetched: true });
  rerender({});
  rerender({});
  unmount();
  return asked;
}

beforeEach(() => store.set(fixedRedPacketTriggerAtom, START));

it('asks the first role for the packet, once for each campaign', () => {
  expect(openChat([luck, spring])).toEqual(['spring']);
  expect(openChat([luck, spring])).toEqual([]);
  expect(openChat([autumn])).toEqual(['autumn']);
});

it('tries again in the next chat when no packet came', () => {
  expect(openChat([spring], false)).toEqual(['spring']);
  expect(openChat([spring])).toEqual(['spring']);
});

it('asks for nothing past the limit, until no campaign runs any more', () => {
  store.set(fixedRedPacketTriggerAtom, { ...START, redPacketMaxClaimLimitReached: true });
  expect(openChat([spring])).toEqual([]);
  expect(openChat([luck])).toEqual([]);
  expect(store.get(fixedRedPacketTriggerAtom)).toEqual(START);
  expect(openChat([spring])).toEqual(['spring']);
});
