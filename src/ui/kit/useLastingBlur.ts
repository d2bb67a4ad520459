import { atom } from 'jotai';
import { AppState } from 'react-native';
import { isIos } from '@/core/app';
import { store, useAtomValue } from '@/core/state';

/** How often the app has come back from the background. */
const returnsAtom = atom(0);

if (isIos) {
  let wasAway = false;
  AppState.addEventListener('change', (state) => {
    if (state === 'active' && wasAway) store.set(returnsAtom, (returns) => returns + 1);
    wasAway = state === 'background';
  });
}

/**
 * The strength of a blur that stays. An iPhone makes a weaker one by stopping a full one on its way, and
 * takes that to its end while the app is away; a strength that differs by a hair has it drawn anew.
 */
export const useLastingBlur = (intensity = 50): number =>
  intensity - (useAtomValue(returnsAtom) % 2) / 100;
