import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { addStepListener, getPlace, makeRoomToStepBack, type StepListener } from './browserSteps';

/** Takes the browser's Back for itself while it is active and its page in view; the page stays. */
export function useBrowserBack(isActive: boolean, onBack: () => void): void {
  const navigation = useNavigation();
  const hear = useEffectEvent(onBack);
  useEffect(() => {
    if (!isActive) return undefined;
    const listener: StepListener = { hear: () => hear(), isInView: () => navigation.isFocused() };
    const remove = addStepListener(listener);
    // The router writes a new page into the history a moment after it is drawn.
    const timer = setTimeout(() => {
      makeRoomToStepBack();
      listener.place = getPlace();
    });
    return () => {
      clearTimeout(timer);
      remove();
    };
  }, [isActive, navigation]);
}
