import type { LimitedCheckinCampaign } from './limitedCheckin';
import { isCampaignInDisplayWindow, pickPrimaryCampaign } from './pickPrimaryCampaign';

const campaign = (changes: Partial<LimitedCheckinCampaign>) =>
  ({
    key: 'a',
    sortOrder: 1,
    displayStartAt: '2026-09-23T00:00:00+08:00',
    displayEndAt: '2026-09-28T00:00:00Z',
    participationStatus: 'ENDED',
    ...changes,
  }) as LimitedCheckinCampaign;

test.each([
  ['2026-09-22T16:00:00.000Z', true],
  ['2026-09-22T15:59:59.999Z', false],
  ['2026-09-28T02:00:00+02:00', true],
  ['2026-09-28T00:00:00.001Z', false],
  ['soon', false],
  [undefined, false],
])('a campaign is visible at %s: %s', (now, isSeen) => {
  expect(isCampaignInDisplayWindow(campaign({}), now)).toBe(isSeen);
});

test('picks by sort order, then open campaigns first, then by the order of the server', () => {
  const now = '2026-09-25T00:00:00Z';
  const [first, second] = [campaign({ key: 'first' }), campaign({ key: 'second' })];
  const open = campaign({ key: 'open', participationStatus: 'AVAILABLE' });
  const lower = campaign({ key: 'lower', sortOrder: 0 });
  const unread = campaign({ key: 'unread', sortOrder: -1, displayStartAt: '?' });
  expect(pickPrimaryCampaign([first, second], now)).toBe(first);
  expect(pickPrimaryCampaign([first, open, unread], now)).toBe(open);
  expect(pickPrimaryCampaign([first, open, lower], now)).toBe(lower);
  expect(pickPrimaryCampaign([first])).toBeUndefined();
  expect(pickPrimaryCampaign(undefined, now)).toBeUndefined();
});
