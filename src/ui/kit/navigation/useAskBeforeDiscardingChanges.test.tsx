import { act, fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { Alert, Text, type AlertButton } from 'react-native';
import '@/core/i18n';
import { SyncStorage } from '@/core/state';
import { useAskBeforeDiscardingChanges } from './useAskBeforeDiscardingChanges';

const alert = jest.spyOn(Alert, 'alert').mockImplementation();

function Editor() {
  const [isSaving, setIsSaving] = useState(false);
  const leave = useAskBeforeDiscardingChanges({ hasChanges: true, isSaving, save: () => leave() });
  return (
    <>
      <Text onPress={leave}>save</Text>
      <Text onPress={() => setIsSaving(true)}>save slowly</Text>
    </>
  );
}

const STAY = 2;
const DISCARD = 1;
const SAVE = 0;

const choose = (index: number) => {
  const buttons = alert.mock.lastCall?.[2] as AlertButton[];
  act(() => buttons[index]?.onPress?.());
};

beforeEach(() => {
  alert.mockClear();
  SyncStorage.setItem('accessToken', 'token');
});

function openEditor() {
  const rendered = renderRouter({ index: () => <Text>list</Text>, editor: Editor });
  act(() => router.push('/editor'));
  return rendered;
}

test.each([
  ['stay', STAY, '/editor'],
  ['discard', DISCARD, '/'],
  ['save', SAVE, '/'],
])('users who go back are asked each time, and can choose to %s', (_, choice, path) => {
  const { getPathname } = openEditor();
  act(() => router.back());
  choose(STAY);
  expect(getPathname()).toBe('/editor');
  act(() => router.back());
  expect(alert).toHaveBeenCalledTimes(2);
  choose(choice);
  expect(getPathname()).toBe(path);
  expect(alert).toHaveBeenCalledTimes(2);
});

test('users are not asked after saving, nor after a sign-out', () => {
  const { getPathname } = openEditor();
  fireEvent.press(screen.getByText('save'));
  expect(getPathname()).toBe('/');

  act(() => router.push('/editor'));
  SyncStorage.removeItem('accessToken');
  act(() => router.dismissAll());
  expect(getPathname()).toBe('/');
  expect(alert).not.toHaveBeenCalled();
});

test('changes cannot be discarded while they are being saved', () => {
  const { getPathname } = openEditor();
  fireEvent.press(screen.getByText('save slowly'));
  act(() => router.back());
  expect(getPathname()).toBe('/editor');
  expect(alert).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText('save'));
  expect(getPathname()).toBe('/');
});
