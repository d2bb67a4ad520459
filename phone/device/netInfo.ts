import type { NextStart } from './nextStart';
import { setTimeout } from './node';
import type { Emit, Platform } from './reactNative';

/** Milliseconds until Android has reported the network state to the library. */
const ANSWER_MS = 20;

const state = (type: string, isConnected: boolean) => ({
  type,
  isConnected,
  isInternetReachable: isConnected,
  details: {},
});

/**
 * Simulates `@react-native-community/netinfo`. On Android, the library reports no network until it
 * has its first answer from the system.
 */
export function createNetInfo(platform: Platform, emit: Emit, { isOffline }: NextStart) {
  const truth = isOffline ? state('none', false) : state('wifi', true);
  let known = platform === 'ios' ? truth : state('unknown', false);
  let isAsked = platform === 'ios';
  const ask = () => {
    if (isAsked) return;
    isAsked = true;
    setTimeout(() => {
      known = truth;
      emit('netInfo.networkStatusDidChange', truth);
    }, ANSWER_MS);
  };
  return {
    addListener: ask,
    removeListeners: () => undefined,
    configure: () => undefined,
    getCurrentState: async () => {
      ask();
      return known;
    },
  };
}
