import { act, renderHook } from '@testing-library/react-native';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { EASTER_EGG_CONFIG } from './easterEggs';
import { usePlayFestivalGreetingOnce } from './usePlayFestivalGreetingOnce';

jest.mock('@/ai/jobs/audioJobs', () => ({ getAiAudioAsync: jest.fn() }));
jest.mock('./usePlaySoundOnce', () => ({ usePlaySoundOnce: () => false }));

test('a greeting is generated only once, even if the user leaves the chat meanwhile', async () => {
  let finish = (_audio: { data: string; duration: number }) => {};
  jest.mocked(getAiAudioAsync).mockReturnValue(new Promise((resolve) => (finish = resolve)));
  const greet = () => renderHook(() => usePlayFestivalGreetingOnce(EASTER_EGG_CONFIG[0]!, 'f001'));
  greet().unmount();
  await act(async () => finish({ data: 'greeting.mp3', duration: 2 }));
  greet();
  expect(getAiAudioAsync).toHaveBeenCalledTimes(1);
});
