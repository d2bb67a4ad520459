import { renderHook } from '@testing-library/react-native';
import { useNoSwipeBack } from './useNoSwipeBack';

const mockNavigation = { setOptions: jest.fn() };
jest.mock('expo-router', () => ({
  useNavigation: () => mockNavigation,
  useFocusEffect: jest.requireActual<typeof import('react')>('react').useEffect,
}));

test('the gesture works again only when no component disables it any more', () => {
  const isEnabled = () => mockNavigation.setOptions.mock.lastCall?.[0].gestureEnabled;
  const page = renderHook(() => useNoSwipeBack(true));
  const recorder = renderHook((isOff: boolean) => useNoSwipeBack(isOff), { initialProps: true });
  recorder.rerender(false);
  expect(isEnabled()).toBe(false);
  page.unmount();
  expect(isEnabled()).toBe(true);
});
