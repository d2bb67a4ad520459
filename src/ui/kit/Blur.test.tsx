import { act, render } from '@testing-library/react-native';
import { BlurView } from 'expo-blur';
import { IsFocusedContext } from 'expo-router/build/react-navigation/core/useIsFocused';
import { AppState } from 'react-native';
import { Blur } from './Blur';

jest.mock('expo-blur', () => ({ BlurView: jest.fn(() => null) }));

const getIntensity = () => jest.mocked(BlurView).mock.lastCall![0].intensity!;

it('redraws the blur each time the app or the screen was hidden, with nearly the same intensity', async () => {
  jest.useFakeTimers();
  const addListener = jest.spyOn(AppState, 'addEventListener');
  const renderScreen = (isFocused: boolean) => (
    <IsFocusedContext value={isFocused}>
      <Blur intensity={5} />
    </IsFocusedContext>
  );
  const view = await render(renderScreen(true));
  const returnToApp = () => act(async () => addListener.mock.lastCall![1]('active'));
  const cover = () => view.rerender(renderScreen(false));
  const stayCovered = () => act(async () => jest.advanceTimersByTime(1000));
  const uncover = () => view.rerender(renderScreen(true));

  for (const step of [returnToApp, cover, stayCovered, uncover, cover, returnToApp, uncover]) {
    const before = getIntensity();
    await step();
    expect(getIntensity()).not.toBe(before);
    expect(getIntensity()).toBeCloseTo(5, 1);
  }
});
