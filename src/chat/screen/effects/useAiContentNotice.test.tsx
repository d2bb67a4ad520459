import { act, renderHook } from '@testing-library/react-native';
import { atomStore, copilotHasShownAtom, isSignupAtom } from '@/core/state';
import { toast } from '@/platform/toast';
import { useAiContentNotice } from './useAiContentNotice';

test('new users see the notice once, after the guide', () => {
  atomStore.set(isSignupAtom, true);
  atomStore.set(copilotHasShownAtom, {});
  const { unmount } = renderHook(() => useAiContentNotice('noa'));
  expect(toast).not.toHaveBeenCalled();

  act(() => atomStore.set(copilotHasShownAtom, { editContact: true }));
  expect(toast).toHaveBeenCalledTimes(1);

  unmount();
  renderHook(() => useAiContentNotice('noa'));
  expect(toast).toHaveBeenCalledTimes(1);
});
