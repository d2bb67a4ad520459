import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';

/**
 * Ends the call and closes its screen. Returns false and does nothing if the call had already
 * ended.
 */
export type TryLeaveCallFunction = () => boolean;

/**
 * Returns the function that ends the call and closes the screen. The call also ends when the screen
 * unmounts or the browser's page closes. `endCall` runs only once.
 */
export function useLeaveCall(endCall: () => void): TryLeaveCallFunction {
  const navigation = useNavigation();
  // A ref instead of state, because two events can end the call before the next render.
  const hasEnded = useRef(false);

  function endCallOnce(): boolean {
    if (hasEnded.current) return false;
    hasEnded.current = true;
    endCall();
    return true;
  }
  useRunOnUnmount(endCallOnce);
  // Browsers do not unmount the screen when the page is closed or reloaded.
  useBrowserPageEvent('pagehide', endCallOnce);

  // The call may end while another screen covers this one, or when the browser navigates to another
  // website. Close this screen when the user returns to it.
  function closeScreenOfEndedCall(): void {
    if (hasEnded.current && navigation.isFocused()) goBackOrToTabs();
  }
  const onFocus = useEffectEvent(closeScreenOfEndedCall);
  useEffect(() => {
    return navigation.addListener('focus', () => onFocus());
  }, [navigation]);
  useBrowserPageEvent('pageshow', closeScreenOfEndedCall);

  return function leave() {
    const isFirstCall = endCallOnce();
    if (isFirstCall && navigation.isFocused()) goBackOrToTabs();
    return isFirstCall;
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
