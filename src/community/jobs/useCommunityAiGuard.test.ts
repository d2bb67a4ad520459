import { act, renderHook } from '@testing-library/react-native';
import { abortSession } from '@/core/events';
import { communitySettingsAtom, resetAll, store } from '@/core/state';
import { useCommunityAiGuard } from './useCommunityAiGuard';

beforeEach(resetAll);

it('delays the first paid action until the notice is confirmed, and runs it once', () => {
  const { result } = renderHook(useCommunityAiGuard);
  const [dropped, paid] = [jest.fn(), jest.fn()];
  act(() => result.current.runWithAiNotice(dropped));
  expect(result.current.showAiNotice).toBe(true);
  act(() => result.current.closeAiNotice());
  act(() => result.current.confirmAiNotice());
  expect(store.get(communitySettingsAtom).aiUsageAcknowledged).toBe(false);

  act(() => result.current.runWithAiNotice(paid));
  act(() => {
    result.current.confirmAiNotice();
    result.current.confirmAiNotice();
  });
  expect(result.current.showAiNotice).toBe(false);
  expect(paid).toHaveBeenCalledTimes(1);
  act(() => result.current.runWithAiNotice(paid));
  expect(paid).toHaveBeenCalledTimes(2);
  expect(dropped).not.toHaveBeenCalled();
});

it('does not run a delayed action after the user has signed out', () => {
  const { result } = renderHook(useCommunityAiGuard);
  const paid = jest.fn();
  act(() => result.current.runWithAiNotice(paid));
  abortSession();
  act(() => result.current.confirmAiNotice());
  expect(paid).not.toHaveBeenCalled();
  expect(store.get(communitySettingsAtom).aiUsageAcknowledged).toBe(false);
});
