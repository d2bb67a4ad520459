import { act } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { Alert } from 'react-native';
import { i18n } from '@/core/i18n';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { ContactVoice } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { useRoleVoiceEditor } from './useRoleVoiceEditor';

const alert = jest.spyOn(Alert, 'alert').mockImplementation();
const UPDATE = 'PUT /v1/bot/server-noa';

let screen: ReturnType<typeof useRoleVoiceEditor>;
function VoiceScreen() {
  const shown = useRoleVoiceEditor('noa', true);
  useEffect(() => {
    screen = shown;
  });
  return null;
}

/** Opens the voice screen of a role that has the given voice. */
function open(voice?: ContactVoice) {
  setContacts(() => [{ id: 'noa', serverId: 'server-noa', name: 'Noa', voice }]);
  const Empty = () => null;
  const { getPathname } = renderRouter({
    index: Empty,
    chat: Empty,
    'chat/voice/index': VoiceScreen,
    'trtc/call': Empty,
  });
  act(() => router.push('/chat'));
  act(() => router.push('/chat/voice'));
  return getPathname;
}
const save = () => act(async () => screen.save());
const getSavedVoice = () => getContacts()[0]?.voice;

beforeEach(() => {
  jest.clearAllMocks();
  storeSession('anna');
  mockApi({ [UPDATE]: { body: { id: 'server-noa' } } });
});

test.each([
  ['with the button', save],
  [
    'when the user leaves',
    async () => {
      act(() => router.back());
      await act(async () => alert.mock.lastCall?.[2]?.[0]?.onPress?.());
    },
  ],
])('a new voice is saved %s, and the following call returns to the chat', async (_, saveVoice) => {
  const getPathname = open();
  act(() => screen.chooseVoice('f001', 'Linen'));
  await saveVoice();
  expect(getSavedVoice()).toEqual({ voiceId: 'f001', voiceName: 'Linen', frequency: 'sometimes' });
  expect(getPathname()).toBe('/trtc/call');
  act(() => router.back());
  expect(getPathname()).toBe('/chat');
});

test('the selection cannot be changed during a save, which would not include the change', async () => {
  open();
  act(() => screen.chooseVoice('f001', 'Linen'));
  act(() => screen.save());
  act(() => screen.chooseVoice('f002', 'Silk'));
  act(() => screen.setFrequency('always'));
  expect(screen.voice).toMatchObject({ voiceId: 'f001', frequency: 'sometimes' });
  await act(async () => undefined);
});

test.each([
  ['a frequency without a voice', () => screen.setFrequency('always'), {}, '请选择音色'],
  [
    'a voice for a role that another device has deleted',
    () => screen.chooseVoice('f001', 'Linen'),
    { [UPDATE]: { status: 410 } },
    '当前角色已在其他设备删除，请重新创建角色',
  ],
])('%s is not saved', async (_, choose, answers, text) => {
  const getPathname = open({ frequency: 'never' });
  mockApi(answers);
  act(choose);
  await save();
  expect(jest.mocked(toast.error).mock.lastCall?.[0]).toBe(i18n.t(text));
  expect(getPathname()).toBe('/chat/voice');
  expect(getSavedVoice()).toEqual({ frequency: 'never' });
});

test('a voice that another device has saved does not count as an unsaved change', () => {
  const getPathname = open({ voiceId: 'f001', frequency: 'always' });
  act(() => updateRole('noa', { voice: { voiceId: 'f002', frequency: 'sometimes' } }));
  expect(screen.voice?.voiceId).toBe('f002');
  act(() => router.back());
  expect(getPathname()).toBe('/chat');
  expect(alert).not.toHaveBeenCalled();
});

test('leaving with an unsaved voice shows a warning', () => {
  const getPathname = open({ voiceId: '', frequency: 'never' });
  act(() => screen.chooseVoice('f001', 'Linen'));
  expect(screen.voice?.frequency).toBe('never');
  act(() => router.back());
  expect(alert).toHaveBeenCalledTimes(1);
  const isRed = alert.mock.lastCall?.[2]?.map(({ text, style }) => [text, style === 'destructive']);
  expect(isRed).toEqual([
    [i18n.t('保存'), false],
    [i18n.t('离开'), true],
    [i18n.t('取消'), false],
  ]);
  act(() => screen.updateVoiceName('f001', 'Flax'));
  expect(screen.voice?.voiceName).toBe('Flax');
  // Simulate the deletion of the selected voice. Nothing is left to save, so the app must close
  // the screen without asking for confirmation.
  act(() => screen.removeVoice('f001'));
  act(() => router.back());
  expect(getPathname()).toBe('/chat');
  expect(alert).toHaveBeenCalledTimes(1);
});
