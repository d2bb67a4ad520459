import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { BackHandler, Text } from 'react-native';
import { useDismissRequest } from '@/ui/kit/overlay/useDismissRequest';
import { useHandleBackGesture } from './useHandleBackGesture';

function Chat() {
  useHandleBackGesture({ gestureEnabled: true });
  return <Text>The chat</Text>;
}

it('lets a screen be kept ready before anybody has come to it', async () => {
  renderRouter({ _layout: () => <Stack />, index: () => null, chat: Chat });
  await act(async () => router.prefetch('/chat'));
  expect(screen.getByText('The chat', { includeHiddenElements: true })).toBeTruthy();
  await act(async () => router.push('/chat'));
  expect(screen.getByText('The chat')).toBeTruthy();
});

it('leaves the back key to an open panel, also after a visit to another page', async () => {
  const listeners = new Set<() => boolean | null | undefined>();
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, hear) => {
    const ask = () => hear({} as never);
    listeners.add(ask);
    return { remove: () => void listeners.delete(ask) };
  });
  const closePanel = jest.fn();
  function Panel() {
    useDismissRequest({ current: null }, closePanel);
    return null;
  }
  function ChatFromRolePage() {
    useHandleBackGesture({ gestureEnabled: false });
    return <Panel />;
  }
  renderRouter({ _layout: () => <Stack />, index: ChatFromRolePage, page: () => null });
  await act(async () => router.push('/page'));
  await act(async () => router.back());
  // Whoever has come last is asked first.
  [...listeners].reverse().some((ask) => ask());
  expect(closePanel).toHaveBeenCalledTimes(1);
});
