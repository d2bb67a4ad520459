import { act, renderHook } from '@testing-library/react-native';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { atomStore, communitySettingsAtom, resetAll } from '@/core/state';
import { useCommunityAiGuard } from './useCommunityAiGuard';

beforeEach(resetAll);

it('delays the first paid action until the notice is confirmed, and runs it once', () => {
  const { result } = renderHook(useCommunityAiGuard);
  const [dismissedAction, paidAction] = [jest.fn(), jest.fn()];
  act(() => result.current.runWithAiNotice(dismissedAction));
  expect(result.current.showAiNotice).toBe(true);
  act(() => result.current.closeAiNotice());
  act(() => result.current.confirmAiNotice());
  expect(atomStore.get(communitySettingsAtom).aiUsageAcknowledged).toBe(false);

  act(() => result.current.runWithAiNotice(paidAction));
  act(() => {
    result.current.confirmAiNotice();
    result.current.confirmAiNotice();
  });
  expect(result.current.showAiNotice).toBe(false);
  expect(paidAction).toHaveBeenCalledTimes(1);
  act(() => result.current.runWithAiNotice(paidAction));
  expect(paidAction).toHaveBeenCalledTimes(2);
  expect(dismissedAction).not.toHaveBeenCalled();
});

it('does not run a delayed action after the user has signed out', () => {
  const { result } = renderHook(useCommunityAiGuard);
  const paidAction = jest.fn();
  act(() => result.current.runWithAiNotice(paidAction));
  abortAllRunningTasksOfSession();
  act(() => result.current.confirmAiNotice());
  expect(paidAction).not.toHaveBeenCalled();
  expect(atomStore.get(communitySettingsAtom).aiUsageAcknowledged).toBe(false);
});
