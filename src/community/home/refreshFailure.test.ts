import { sensorTrack } from '@/core/analytics';
import { atomStore, chargePopupAtom, resetAll } from '@/core/state';
import { toast } from '@/platform/toast';
import { createServerError, mockCommunityServer } from '../data/testing';
import { showCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';

test.each([
  { status: 402, toasts: 1, isChargePopupOpen: true, events: 0 },
  { status: 409, toasts: 0, isChargePopupOpen: false, events: 0 },
  { status: 500, toasts: 1, isChargePopupOpen: false, events: 1 },
])('shows HTTP $status once', ({ status, toasts, isChargePopupOpen, events }) => {
  resetAll();
  mockCommunityServer();
  const showToast = jest.spyOn(toast, 'error').mockClear();
  const track = jest.spyOn(sensorTrack, 'track').mockImplementation().mockClear();
  showCommunityRefreshFailure({} as CommunityTracking, 'manual', createServerError(status));
  expect(showToast).toHaveBeenCalledTimes(toasts);
  expect(atomStore.get(chargePopupAtom)).toBe(isChargePopupOpen);
  expect(track).toHaveBeenCalledTimes(events);
});
