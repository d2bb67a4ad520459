import { act, render } from '@testing-library/react-native';
import { BlurView } from 'expo-blur';
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { AppState } from 'react-native';
import { Blur } from './Blur';

jest.mock('expo-blur', () => ({ BlurView: jest.fn(() => null) }));

const readIntensity = () => jest.mocked(BlurView).mock.lastCall![0].intensity!;

it('has an iPhone draw a thin blur anew after each time out of sight, as thin as before', async () => {
  jest.useFakeTimers();
  const hear = jest.spyOn(AppState, 'addEventListener');
  const drawBehind = (isInView: boolean) => (
    <IsFocusedContext value={isInView}>
      <Blur intensity={5} />
    </IsFocusedContext>
  );
  const view = await render(drawBehind(true));
  const comeBack = () => act(async () => hear.mock.lastCall![1]('active'));
  const cover = () => view.rerender(drawBehind(false));
  const stayCovered = () => act(async () => jest.advanceTimersByTime(1000));
  const uncover = () => view.rerender(drawBehind(true));

  for (const step of [comeBack, cover, stayCovered, uncover, cover, comeBack, uncover]) {
    const before = readIntensity();
    await step();
    expect(readIntensity()).not.toBe(before);
    expect(readIntensity()).toBeCloseTo(5, 1);
  }
});
