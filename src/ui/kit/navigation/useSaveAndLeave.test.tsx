import { act, fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Alert, Text, type AlertButton } from 'react-native';
import '@/core/i18n';
import { SyncStorage } from '@/core/state';
import { useSaveAndLeave } from './useSaveAndLeave';

const alert = jest.spyOn(Alert, 'alert').mockImplementation();

let save = async () => true;
function Editor() {
  const { saveAndLeave } = useSaveAndLeave({ hasChanges: true, save });
  return <Text onPress={() => void saveAndLeave()}>save</Text>;
}

const STAY = 2;
const DISCARD = 1;
const SAVE = 0;

const choose = (index: number) => {
  const buttons = alert.mock.lastCall?.[2] as AlertButton[];
  return act(async () => buttons[index]?.onPress?.());
};
const pressSave = () => act(async () => void fireEvent.press(screen.getByText('save')));

beforeEach(() => {
  alert.mockClear();
  save = async () => true;
  SyncStorage.setItem('accessToken', 'token');
});

function openEditor() {
  const rendered = renderRouter({
    index: () => <Text>list</Text>,
    settings: () => <Text>settings</Text>,
    editor: Editor,
  });
  act(() => router.push('/settings'));
  act(() => router.push('/editor'));
  return rendered;
}

test.each([
  ['stay', STAY, '/editor', '/editor'],
  ['discard', DISCARD, '/settings', '/'],
  ['save', SAVE, '/settings', '/'],
])(
  'users who leave are asked each time, and can choose to %s',
  async (_, choice, pathAfterBack, pathAfterDismissAll) => {
    for (const [leave, path] of [
      [() => router.back(), pathAfterBack],
      [() => router.dismissAll(), pathAfterDismissAll],
    ] as const) {
      const { getPathname } = openEditor();
      alert.mockClear();
      act(leave);
      await choose(STAY);
      expect(getPathname()).toBe('/editor');
      act(leave);
      expect(alert).toHaveBeenCalledTimes(2);
      await choose(choice);
      expect(getPathname()).toBe(path);
      expect(alert).toHaveBeenCalledTimes(2);
      screen.unmount();
    }
  },
);

test('users are not asked after saving, nor after a sign-out', async () => {
  const { getPathname } = openEditor();
  await pressSave();
  expect(getPathname()).toBe('/settings');

  act(() => router.push('/editor'));
  SyncStorage.removeItem('accessToken');
  act(() => router.dismissAll());
  expect(getPathname()).toBe('/');
  expect(alert).not.toHaveBeenCalled();
});

test('changes cannot be discarded during a save, and the screen stays open if it fails', async () => {
  let finishSaving = (_isSaved: boolean) => {};
  save = jest.fn(() => new Promise<boolean>((resolve) => (finishSaving = resolve)));
  const { getPathname } = openEditor();
  await pressSave();
  await pressSave();
  expect(save).toHaveBeenCalledTimes(1);
  act(() => router.back());
  expect(getPathname()).toBe('/editor');
  expect(alert).not.toHaveBeenCalled();
  await act(async () => finishSaving(false));
  expect(getPathname()).toBe('/editor');
  await pressSave();
  await act(async () => finishSaving(true));
  expect(getPathname()).toBe('/settings');
});
