import { fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { Button } from './Button';
import { GradientButton } from './GradientButton';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a button ignores further presses for half a second, but other buttons work', () => {
  const save = jest.fn();
  const cancel = jest.fn();
  render(
    <>
      <Button text="save" onPress={save} />
      <Button text="cancel" onPress={cancel} />
    </>,
  );

  fireEvent.press(screen.getByText('save'));
  jest.advanceTimersByTime(200);
  fireEvent.press(screen.getByText('save'));
  fireEvent.press(screen.getByText('cancel'));
  expect(save).toHaveBeenCalledTimes(1);
  expect(cancel).toHaveBeenCalledTimes(1);

  // The button ignores presses for half a second after the first press. The ignored second press
  // must not extend this time.
  jest.advanceTimersByTime(400);
  fireEvent.press(screen.getByText('save'));
  expect(save).toHaveBeenCalledTimes(2);
});

test('an inactive gradient button can be pressed, a disabled one cannot', () => {
  const press = jest.fn();
  render(
    <View>
      <GradientButton text="inactive" inactive onPress={press} />
      <GradientButton text="disabled" disabled onPress={press} />
    </View>,
  );
  fireEvent.press(screen.getByText('disabled'));
  expect(press).not.toHaveBeenCalled();
  expect(screen.getByRole('button', { name: 'disabled' })).toBeDisabled();
  fireEvent.press(screen.getByText('inactive'));
  expect(press).toHaveBeenCalledTimes(1);
});
