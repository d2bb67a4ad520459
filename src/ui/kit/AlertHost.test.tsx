import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { alertQueue } from '@/platform/alert';
import { AlertHost } from './AlertHost';

test('alerts appear one after another, and a button closes its alert and runs its action', () => {
  const remove = jest.fn();
  render(<AlertHost />);
  act(() => {
    alertQueue.add({
      title: 'first',
      buttons: [
        { text: 'keep', style: 'cancel' },
        { text: 'remove', onPress: remove },
      ],
    });
    alertQueue.add({ title: 'second', buttons: [] });
  });
  expect(screen.queryByText('second')).toBeNull();

  fireEvent.press(screen.getByText('remove'));
  expect(remove).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('first')).toBeNull();

  // An alert without buttons gets a default button, which closes it.
  fireEvent.press(screen.getByText('好的'));
  expect(screen.queryByText('second')).toBeNull();
});
