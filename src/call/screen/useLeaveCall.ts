import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import type { TrtcCall } from '../run';
import type { AddCallRecordFunction } from './useAddCallRecord';

interface LeaveCallOptions {
  call: TrtcCall;
  /** Whether to add a record of the call to the chat if the call ends now. */
  needsRecord: boolean;
  addCallRecord: AddCallRecordFunction;
}

/**
 * Ends the call and closes its screen. Returns false and does nothing if the call had already
 * ended.
 */
export type LeaveCallFunction = () => boolean;

/**
 * Returns the function that ends the call and closes the screen. The call also ends when the screen
 * unmounts or the browser's page closes.
 */
export function useLeaveCall({
  call,
  needsRecord,
  addCallRecord,
}: LeaveCallOptions): LeaveCallFunction {
  const navigation = useNavigation();
  // A ref, since the call must end only once, even if two events end it before the next render.
  const hasEnded = useRef(false);

  /** Ends the call, unless it has already ended. Returns whether the call was still running. */
  function endCall(): boolean {
    if (hasEnded.current) return false;
    hasEnded.current = true;
    const ending = call.hangup();
    if (needsRecord) void addCallRecord(call, ending);
    return true;
  }

  // End the call and add its record when the screen closes. `CallController` also hangs up when the
  // screen closes, but adds no record. Calling `hangup` twice is safe, because it returns the same
  // promise while the call is ending.
  useUnmountEffect(endCall);

  // Browsers do not unmount the screen when the page is closed or reloaded, so also end the call on
  // this event.
  const onPageHide = useEffectEvent(endCall);
  useEffect(() => {
    if (!isWeb) return undefined;
    const listener = () => void onPageHide();
    addEventListener('pagehide', listener);
    return () => removeEventListener('pagehide', listener);
  }, []);

  // If the call ended while another screen covered this one, close this screen when it reappears.
  useEffect(() => {
    return navigation.addListener('focus', () => {
      if (hasEnded.current) goBackOrToTabs();
    });
  }, [navigation]);

  return function leave() {
    const wasRunning = endCall();
    if (wasRunning && navigation.isFocused()) goBackOrToTabs();
    return wasRunning;
  };
}

/**
 * Calls a function after the component has unmounted. React's strict mode unmounts each component
 * and mounts it again immediately, which does not count as an unmount here.
 */
function useUnmountEffect(callback: () => void): void {
  const isMounted = useRef(false);
  const onUnmount = useEffectEvent(callback);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      // Wait for the next microtask. By then, strict mode has mounted the component again.
      void Promise.resolve().then(() => {
        if (!isMounted.current) onUnmount();
      });
    };
  }, []);
}
