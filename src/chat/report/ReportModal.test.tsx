import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { toast } from '@/platform/toast';
import { ReportModal } from './ReportModal';

jest.mock('expo-router', () => ({ useNavigation: () => ({ isFocused: () => true }) }));

const report = jest.fn();

function Page() {
  const [visible, setVisible] = useState(true);
  return <ReportModal visible={visible} onSuccess={report} onClose={() => setVisible(false)} />;
}

test('the modal keeps the chosen reason if the report cannot be started', () => {
  // The simulated time. Increase it before each press, because buttons ignore a second press
  // shortly after the first one.
  let now = 0;
  jest.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  render(<Page />);
  report.mockImplementationOnce(() => {
    throw new Error('No conversation');
  });
  fireEvent.press(screen.getByText('OK'));
  expect(report).not.toHaveBeenCalled();

  fireEvent.press(screen.getByText('Invasion of privacy'));
  fireEvent.press(screen.getByText('OK'));
  expect(toast.error).toHaveBeenCalledWith('Report failed');
  expect(toast.success).not.toHaveBeenCalled();

  fireEvent.press(screen.getByText('OK'));
  expect(report.mock.calls).toEqual([['PRIVACY'], ['PRIVACY']]);
  expect(toast.success).toHaveBeenCalledWith('Report sent');
  expect(screen.queryByText('Invasion of privacy')).toBeNull();
});
