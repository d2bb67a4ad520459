import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { alertQueue } from '@/platform/alert';
import { AlertHost } from './AlertHost';

test('alerts wait for one another, and each button closes its own and runs its action', () => {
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

  // Without buttons of its own an alert can still be closed.
  fireEvent.press(screen.getByText('好的'));
  expect(screen.queryByText('second')).toBeNull();
});
