import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { BackHandler, Text } from 'react-native';
import { useDismissOnEscapeOrBackButton } from '@/ui/kit/overlay/useDismissOnEscapeOrBackButton';
import { useHandleBackGesture } from './useHandleBackGesture';

function Chat() {
  useHandleBackGesture({ gestureEnabled: true });
  return <Text>The chat</Text>;
}

it('a screen can be prepared in the background and then opened', async () => {
  renderRouter({ _layout: () => <Stack />, index: () => null, chat: Chat });
  await act(async () => router.prefetch('/chat'));
  expect(screen.getByText('The chat', { includeHiddenElements: true })).toBeTruthy();
  await act(async () => router.push('/chat'));
  expect(screen.getByText('The chat')).toBeTruthy();
});

it('an open panel handles the back button first, also after a visit to another screen', async () => {
  const listeners = new Set<() => boolean | null | undefined>();
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, onPress) => {
    const press = () => onPress({} as never);
    listeners.add(press);
    return { remove: () => void listeners.delete(press) };
  });
  const closePanel = jest.fn();
  function Panel() {
    useDismissOnEscapeOrBackButton({ current: null }, closePanel);
    return null;
  }
  function ChatFromRolePage() {
    useHandleBackGesture({ gestureEnabled: false });
    return <Panel />;
  }
  renderRouter({ _layout: () => <Stack />, index: ChatFromRolePage, page: () => null });
  await act(async () => router.push('/page'));
  await act(async () => router.back());
  // Simulates a press of Android's back button. Android calls the listeners from the newest to the
  // oldest, until one of them handles the press.
  [...listeners].reverse().some((press) => press());
  expect(closePanel).toHaveBeenCalledTimes(1);
});
