import { setTimeout } from './node';
import type { Emit, Platform } from './reactNative';

/** Milliseconds until Android has told the library what networks there are. */
const ANSWER_MS = 20;

const WIFI = { type: 'wifi', isConnected: true, isInternetReachable: true, details: {} };
const UNKNOWN = { type: 'unknown', isConnected: false, isInternetReachable: false, details: {} };

/** The library asks Android once it is used itself, and knows of no network until it has heard. */
export function createNetInfo(platform: Platform, emit: Emit) {
  let state = platform === 'ios' ? WIFI : UNKNOWN;
  let isAsked = platform === 'ios';
  const ask = () => {
    if (isAsked) return;
    isAsked = true;
    setTimeout(() => {
      state = WIFI;
      emit('netInfo.networkStatusDidChange', WIFI);
    }, ANSWER_MS);
  };
  return {
    addListener: ask,
    removeListeners: () => undefined,
    configure: () => undefined,
    getCurrentState: async () => {
      ask();
      return state;
    },
  };
}
