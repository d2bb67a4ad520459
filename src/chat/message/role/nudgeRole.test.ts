import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, lastTapTimestampAtom } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { nudgeRole } from './nudgeRole';

const sendTap = jest.fn();
const nudge = (role: Partial<Contact> = {}) =>
  nudgeRole({ id: 'mika', name: 'Mika', ...role }, sendTap);

beforeEach(() => {
  jest.clearAllMocks();
  jest.spyOn(sensorTrack, 'click').mockImplementation();
  atomStore.set(lastTapTimestampAtom, {});
});

test.each([
  [
    'a role that has blocked the user',
    { blocked: true, blockedByUser: true },
    '被拉黑状态下无法拍一拍',
  ],
  ['a role that the user has blocked', { blockedByUser: true }, '拉黑状态下无法拍一拍'],
  ['the official assistant', { id: 'official-assistant', blocked: true }, undefined],
])('%s cannot be nudged', (_, role, reason) => {
  nudge(role);
  expect(sendTap).not.toHaveBeenCalled();
  const expectedToasts = reason ? [[i18n.t(reason), { id: 'tap-toast' }]] : [];
  expect(jest.mocked(toast.error).mock.calls).toEqual(expectedToasts);
});

test('each role can be nudged once in ten seconds', () => {
  const now = jest.spyOn(Date, 'now').mockReturnValue(100_000);
  nudge({ tapSuffix: 'on the nose' });
  now.mockReturnValue(109_000);
  nudge();
  nudge({ id: 'theo' });
  now.mockReturnValue(110_001);
  nudge();
  expect(sendTap.mock.calls).toEqual([
    [{ type: 'tap', suffix: 'on the nose' }],
    [{ type: 'tap', suffix: '' }],
    [{ type: 'tap', suffix: '' }],
  ]);
  expect(atomStore.get(lastTapTimestampAtom)).toEqual({ theo: 109_000, mika: 110_001 });

  // After the user has set the clock back, the last nudge seems to be in the future. This must not
  // block the next nudge.
  now.mockReturnValue(50_000);
  nudge();
  expect(sendTap).toHaveBeenCalledTimes(4);
});
