import { act } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { Alert } from 'react-native';
import { i18n } from '@/core/i18n';
import { storeSession } from '@/session/testing';
import { useVoiceCloning } from './useVoiceCloning';

jest.mock('./cloneVoice', () => ({ cloneVoice: () => new Promise(() => {}) }));
const alert = jest.spyOn(Alert, 'alert').mockImplementation();

let screen: ReturnType<typeof useVoiceCloning>;
function CloningScreen() {
  const shown = useVoiceCloning();
  useEffect(() => {
    screen = shown;
  });
  return null;
}

test('the user is asked before leaving interrupts a clone job, even if the name is blank', () => {
  storeSession('anna');
  const Empty = () => null;
  const { getPathname } = renderRouter({ index: Empty, 'chat/voice/custom': CloningScreen });
  act(() => router.push('/chat/voice/custom'));
  act(() => screen.setName('Me'));
  act(() => screen.setFile({ uri: 'file:///me.mp3' }));
  act(() => screen.startCloning());
  act(() => screen.setName(''));
  act(() => router.back());
  expect(alert.mock.lastCall?.[0]).toBe(i18n.t('音色生成中'));
  expect(getPathname()).toBe('/chat/voice/custom');
});
