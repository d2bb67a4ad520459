import type { AppStartOptions } from './nextStart';
import { setTimeout } from './node';
import type { EmitEvent, Platform } from './reactNative';

/** Milliseconds until Android responds to the first request for the network state. */
const RESPONSE_DELAY_MS = 20;

const createNetworkState = (type: string, isConnected: boolean) => ({
  type,
  isConnected,
  isInternetReachable: isConnected,
  details: {},
});

/**
 * Simulates `@react-native-community/netinfo`. On Android, the library reports that there is no
 * network until the system has responded for the first time.
 */
export function simulateNetInfo(
  platform: Platform,
  emit: EmitEvent,
  { isOffline }: AppStartOptions,
) {
  const actualState = isOffline
    ? createNetworkState('none', false)
    : createNetworkState('wifi', true);
  let reportedState = platform === 'ios' ? actualState : createNetworkState('unknown', false);
  let hasRequestedState = platform === 'ios';
  const requestState = () => {
    if (hasRequestedState) return;
    hasRequestedState = true;
    setTimeout(() => {
      reportedState = actualState;
      emit('netInfo.networkStatusDidChange', actualState);
    }, RESPONSE_DELAY_MS);
  };
  return {
    addListener: requestState,
    removeListeners: () => undefined,
    configure: () => undefined,
    getCurrentState: async () => {
      requestState();
      return reportedState;
    },
  };
}
