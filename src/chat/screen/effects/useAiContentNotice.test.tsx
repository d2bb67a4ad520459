import { act, renderHook } from '@testing-library/react-native';
import { copilotHasShownAtom, isSignupAtom, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { useAiContentNotice } from './useAiContentNotice';

test('new users see the notice once, after the guide', () => {
  store.set(isSignupAtom, true);
  store.set(copilotHasShownAtom, {});
  const { unmount } = renderHook(() => useAiContentNotice('noa'));
  expect(toast).not.toHaveBeenCalled();

  act(() => store.set(copilotHasShownAtom, { editContact: true }));
  expect(toast).toHaveBeenCalledTimes(1);

  unmount();
  renderHook(() => useAiContentNotice('noa'));
  expect(toast).toHaveBeenCalledTimes(1);
});
