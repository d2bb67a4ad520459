import type { NextStart } from './nextStart';
import { setTimeout } from './node';
import type { Emit, Platform } from './reactNative';

/** Milliseconds until Android has told the library what networks there are. */
const ANSWER_MS = 20;

const state = (type: string, isConnected: boolean) => ({
  type,
  isConnected,
  isInternetReachable: isConnected,
  details: {},
});

/** The library asks Android once it is used itself, and knows of no network until it has heard. */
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
