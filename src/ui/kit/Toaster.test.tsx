import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react-native';
import { useEffect } from 'react';
import { View } from 'react-native';
import { hideToast, MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { Toaster } from './Toaster';
import {
  useMoveToastsAboveBottomView,
  useMoveToastsToTop,
  useToastPosition,
} from './toasts/useToastPosition';

let mockIsFocused = true;
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useIsFocused: () => mockIsFocused,
}));

// Use the real toast library here. `setup.ts` mocks the library for all other tests.
jest.unmock('@backpackapp-io/react-native-toast/lib/commonjs/headless');

function renderHosts() {
  render(
    <>
      <View testID="app">
        <Toaster />
      </View>
      <View testID="modal">
        <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
      </View>
    </>,
  );
  return { app: within(screen.getByTestId('app')), modal: within(screen.getByTestId('modal')) };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  act(() => toast.remove());
  jest.useRealTimers();
});

test('a toast appears only in the host that it names', () => {
  const { app, modal } = renderHosts();
  act(() => {
    toast.success('for the app');
    toast.error('for the modal', { providerKey: MODAL_TOAST_PROVIDER_KEY });
  });
  expect(app.getByText('for the app')).toBeOnTheScreen();
  expect(app.queryByText('for the modal')).toBeNull();
  expect(modal.getByText('for the modal')).toBeOnTheScreen();
  expect(modal.queryByText('for the app')).toBeNull();
});

test('a toast appears that was created while its host mounted', () => {
  const Screen = () => {
    useEffect(() => void toast('welcome'), []);
    return null;
  };
  render(
    <>
      <Screen />
      <Toaster />
    </>,
  );
  expect(screen.getByText('welcome')).toBeOnTheScreen();
});

test('a toast of a closed modal does not appear in the next modal', () => {
  const modal = (name: string) => (
    <View>
      <Toaster key={name} providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </View>
  );
  render(modal('nickname'));
  act(() => void toast.error('choose another nickname', { providerKey: MODAL_TOAST_PROVIDER_KEY }));
  expect(screen.getByText('choose another nickname')).toBeOnTheScreen();

  act(() => void jest.advanceTimersByTime(1000));
  screen.rerender(modal('status'));
  expect(screen.queryByText('choose another nickname')).toBeNull();

  act(() => void toast.error('choose another status', { providerKey: MODAL_TOAST_PROVIDER_KEY }));
  expect(screen.getByText('choose another status')).toBeOnTheScreen();
});

test('a result replaces the loading toast, and disappears after its time or when pressed', () => {
  const { app } = renderHosts();
  act(() => void toast.loading('uploading', { id: 'upload' }));
  act(() => void jest.advanceTimersByTime(60_000));
  expect(app.getByText('uploading')).toBeOnTheScreen();

  act(() => void toast.success('uploaded', { id: 'upload', duration: 1000 }));
  expect(app.queryByText('uploading')).toBeNull();
  act(() => void jest.advanceTimersByTime(1100));
  expect(app.queryByText('uploaded')).toBeNull();

  act(() => void toast('press me'));
  fireEvent.press(app.getByText('press me'));
  expect(app.queryByText('press me')).toBeNull();
});

test.each([
  ['visible', 1000],
  ['fading out', 4500],
  ['gone', 10_000],
])('hiding a toast that is %s does not affect the next toast with its id', (id, delayMs) => {
  const { app } = renderHosts();
  act(() => void toast.error('first', { id }));
  act(() => void jest.advanceTimersByTime(delayMs));
  act(() => hideToast(id));
  expect(app.queryByText('first')).toBeNull();

  act(() => void toast.error('second', { id }));
  act(() => void jest.advanceTimersByTime(3000));
  expect(app.getByText('second')).toBeOnTheScreen();
  act(() => void jest.advanceTimersByTime(1500));
  expect(app.queryByText('second')).toBeNull();
});

test('toasts avoid an open sheet, and otherwise the bottom view of the visible screen', () => {
  const { result, rerender } = renderHook(
    ({ height, hasSheet }: { height: number; hasSheet: boolean }) => {
      useMoveToastsAboveBottomView(height);
      useMoveToastsToTop(hasSheet);
      return useToastPosition(false);
    },
    { initialProps: { height: 300, hasSheet: false } },
  );
  expect(result.current).toEqual({ bottom: 308 });

  rerender({ height: 300, hasSheet: true });
  expect(result.current).toHaveProperty('top');
  rerender({ height: 200, hasSheet: true });
  expect(result.current).toHaveProperty('top');

  rerender({ height: 200, hasSheet: false });
  expect(result.current).toEqual({ bottom: 208 });
  mockIsFocused = false;
  rerender({ height: 200, hasSheet: false });
  expect(result.current).toEqual({ bottom: 104 });
});
