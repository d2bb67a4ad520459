import { act, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import * as network from '@/platform/network';
import { NetworkErrorBanner } from './NetworkErrorBanner';

jest.mock('@/platform/network', () => ({
  isConnected: async () => false,
  subscribeToConnectionChanges: jest.fn(),
}));

test('warns of a lost connection, except while the app is in the background', async () => {
  jest.useFakeTimers();
  let onConnectionChange = (_isConnected: boolean) => {};
  jest.mocked(network.subscribeToConnectionChanges).mockImplementation((listener) => {
    onConnectionChange = listener;
    return () => undefined;
  });
  const loseConnection = async () => {
    await act(async () => {
      onConnectionChange(true);
      onConnectionChange(false);
      await jest.advanceTimersByTimeAsync(1000);
    });
    return screen.toJSON() !== null;
  };
  await render(<NetworkErrorBanner />);
  await expect(loseConnection()).resolves.toBe(true);
  AppState.currentState = 'background';
  await expect(loseConnection()).resolves.toBe(false);
  jest.useRealTimers();
});
