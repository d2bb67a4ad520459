import { act, fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { getPlayingSounds } from '@/platform/audio/testing';
import { useCloningScreenAudioPlayer } from './useCloningScreenAudioPlayer';

jest.mock('expo-audio', () => jest.requireActual('@/platform/audio/testing').fakeExpoAudio);

const RECORDING = 'file:///recording.mp3';
const CLONE = 'file:///clone.mp3';

function Sound({ uri }: { uri: string }) {
  const { toggle } = useCloningScreenAudioPlayer(uri);
  return <Text onPress={() => toggle({ fromStart: false })}>{uri}</Text>;
}
const CloningScreen = () => (
  <>
    <Sound uri={RECORDING} />
    <Sound uri={CLONE} />
  </>
);

const press = (uri: string) => fireEvent.press(screen.getByText(uri));
const waitForSound = () => act(() => jest.advanceTimersByTimeAsync(50));

test('only one sound plays at a time, and none after the user has left the screen', async () => {
  renderRouter({ index: CloningScreen, help: () => null });
  await waitForSound();
  const steps: [pressedUri: string, playing: string[]][] = [
    [RECORDING, [RECORDING]],
    [CLONE, [CLONE]],
    [RECORDING, [RECORDING]],
    [RECORDING, []],
    [CLONE, [CLONE]],
  ];
  for (const [uri, playing] of steps) {
    press(uri);
    await waitForSound();
    expect(getPlayingSounds()).toEqual(playing);
  }
  act(() => router.push('/help'));
  expect(getPlayingSounds()).toEqual([]);

  act(() => router.back());
  press(CLONE);
  // The user leaves before the sound has started.
  act(() => router.push('/help'));
  await waitForSound();
  expect(getPlayingSounds()).toEqual([]);
});
