import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

/**
 * Ends the call, closes its screen, and then calls `showReason`. Does nothing if the call has
 * already ended.
 */
export type EndCallFunction = (showReason?: () => void) => void;

/**
 * Returns the function that ends the call and closes the screen. The call also ends when the screen
 * unmounts or the browser's page closes. `hangUp` runs only once.
 */
export function useEndCallOnce(hangUp: () => void): EndCallFunction {
  const navigation = useNavigation();
  // `endCall` may be called after an `await`, so it needs the `hangUp` of the latest render.
  const latest = useStableCallbacks({ hangUp });
  // A ref instead of state, because two events can end the call before the next render.
  const hasEnded = useRef(false);

  function hangUpOnce(): void {
    if (hasEnded.current) return;
    hasEnded.current = true;
    latest.hangUp();
  }
  useRunOnUnmount(hangUpOnce);
  // Browsers do not unmount the screen when the page is closed or reloaded.
  useBrowserPageEvent('pagehide', hangUpOnce);

  function closeScreenOfEndedCall(): void {
    if (hasEnded.current && navigation.isFocused()) goBackOrToTabs();
  }
  // The call may end while another screen covers this one, or when the browser navigates to another
  // website. Close this screen when the user returns to it.
  const onFocus = useEffectEvent(closeScreenOfEndedCall);
  useEffect(() => {
    return navigation.addListener('focus', () => onFocus());
  }, [navigation]);
  useBrowserPageEvent('pageshow', closeScreenOfEndedCall);

  return function endCall(showReason) {
    if (hasEnded.current) return;
    hangUpOnce();
    closeScreenOfEndedCall();
    showReason?.();
  };
}

function useBrowserPageEvent(event: 'pagehide' | 'pageshow', onEvent: () => void): void {
  const handleEvent = useEffectEvent(onEvent);
  useEffect(() => {
    if (!isWeb) return undefined;
    const listener = () => handleEvent();
    addEventListener(event, listener);
    return () => removeEventListener(event, listener);
  }, [event]);
}
