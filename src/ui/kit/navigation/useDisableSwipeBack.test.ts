import { renderHook } from '@testing-library/react-native';
import { useDisableSwipeBack } from './useDisableSwipeBack';

const mockNavigation = { setOptions: jest.fn() };
jest.mock('expo-router', () => ({
  useNavigation: () => mockNavigation,
  useFocusEffect: jest.requireActual<typeof import('react')>('react').useEffect,
}));

test('the gesture works again only when no component disables it any more', () => {
  const isEnabled = () => mockNavigation.setOptions.mock.lastCall?.[0].gestureEnabled;
  const page = renderHook(() => useDisableSwipeBack(true));
  const recorder = renderHook((isDisabled: boolean) => useDisableSwipeBack(isDisabled), {
    initialProps: true,
  });
  recorder.rerender(false);
  expect(isEnabled()).toBe(false);
  page.unmount();
  expect(isEnabled()).toBe(true);
});
