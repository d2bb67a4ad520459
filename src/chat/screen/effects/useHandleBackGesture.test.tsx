import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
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
