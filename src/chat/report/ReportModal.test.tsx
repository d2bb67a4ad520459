import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { API_ERROR_TOAST } from '@/core/api';
import { toast } from '@/platform/toast';
import { ReportModal } from './ReportModal';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true }),
}));

const sendReport = jest.fn<Promise<void>, [string]>();

function Page() {
  const [visible, setVisible] = useState(true);
  return <ReportModal visible={visible} onSuccess={sendReport} onClose={() => setVisible(false)} />;
}

test('the modal confirms a report when it was sent, and keeps the reason after a failure', async () => {
  // Advance the clock by a second each time it is read, because buttons ignore a second press
  // within half a second.
  let now = 0;
  jest.spyOn(performance, 'now').mockImplementation(() => (now += 1000));
  render(<Page />);
  fireEvent.press(screen.getByText('OK'));
  expect(sendReport).not.toHaveBeenCalled();

  sendReport.mockRejectedValueOnce(new Error('Offline'));
  fireEvent.press(screen.getByText('Invasion of privacy'));
  await act(async () => fireEvent.press(screen.getByText('OK')));
  expect(toast.error).toHaveBeenCalledWith('Report failed', API_ERROR_TOAST);
  expect(toast.success).not.toHaveBeenCalled();

  let finishSending = () => {};
  sendReport.mockReturnValueOnce(new Promise((resolve) => (finishSending = resolve)));
  fireEvent.press(screen.getByText('OK'));
  fireEvent.press(screen.getByText('OK'));
  expect(sendReport.mock.calls).toEqual([['PRIVACY'], ['PRIVACY']]);
  expect(toast.success).not.toHaveBeenCalled();
  await act(async () => finishSending());
  expect(toast.success).toHaveBeenCalledWith('Report sent');
  expect(screen.queryByText('Invasion of privacy')).toBeNull();
});
