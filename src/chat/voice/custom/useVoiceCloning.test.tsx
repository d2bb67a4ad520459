import { act } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { Alert } from 'react-native';
import { i18n } from '@/core/i18n';
import { files } from '@/platform/files';
import { storeSession } from '@/session/testing';
import { cloneVoice } from './cloneVoice';
import { saveClonedVoice } from './saveClonedVoice';
import { useVoiceCloning } from './useVoiceCloning';

jest.mock('./cloneVoice', () => ({ cloneVoice: jest.fn(() => new Promise(() => {})) }));
jest.mock('./saveClonedVoice', () => ({ saveClonedVoice: jest.fn() }));
const alert = jest.spyOn(Alert, 'alert').mockImplementation();
const deleteFile = jest.spyOn(files, 'delete').mockResolvedValue();

let screen: ReturnType<typeof useVoiceCloning>;
function CloningScreen() {
  const shown = useVoiceCloning();
  useEffect(() => {
    screen = shown;
  });
  return null;
}

beforeEach(() => {
  alert.mockClear();
  deleteFile.mockClear();
});

/** Opens the screen, fills in the form, and starts a clone job. */
async function startCloning() {
  storeSession('anna');
  const Empty = () => null;
  const { getPathname } = renderRouter({ index: Empty, 'chat/voice/custom': CloningScreen });
  act(() => router.push('/chat/voice/custom'));
  act(() => screen.setName('Me'));
  act(() => screen.setFile({ uri: 'file:///me.mp3' }));
  await act(async () => screen.startCloning());
  return getPathname;
}

test('the user is asked before leaving interrupts a clone job, even if the name is blank', async () => {
  const getPathname = await startCloning();
  act(() => screen.setName(''));
  act(() => router.back());
  expect(alert.mock.lastCall?.[0]).toBe(i18n.t('音色生成中'));
  expect(getPathname()).toBe('/chat/voice/custom');
});

test('during a save, the form cannot be changed, and the voice cannot be discarded', async () => {
  jest.mocked(cloneVoice).mockResolvedValueOnce({ jobId: 'j', voiceId: 'v', previewUrl: 'p' });
  let finishSaving!: (isSaved: boolean) => void;
  jest
    .mocked(saveClonedVoice)
    .mockReturnValueOnce(new Promise((resolve) => (finishSaving = resolve)));
  const getPathname = await startCloning();
  act(() => screen.save());
  act(() => screen.setName('You'));
  act(() => screen.setFile({ uri: 'file:///you.mp3' }));
  expect(screen).toMatchObject({ name: 'Me', file: { uri: 'file:///me.mp3' } });
  act(() => router.back());
  expect(getPathname()).toBe('/chat/voice/custom');
  expect(alert).not.toHaveBeenCalled();
  expect(deleteFile).not.toHaveBeenCalled();
  await act(async () => finishSaving(true));
  expect(getPathname()).toBe('/');
  expect(deleteFile.mock.calls).toEqual([['file:///me.mp3']]);
});
