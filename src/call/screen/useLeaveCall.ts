import { useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import type { VoiceCall } from '../run';
import type { AddCallRecordFunction } from './useAddCallRecord';

interface LeaveCallOptions {
  call: VoiceCall;
  /** Whether to add a record of the call to the chat if the call ends now. */
  needsRecord: boolean;
  addCallRecord: AddCallRecordFunction;
}

/**
 * Ends the call and closes its screen. Returns false and does nothing if the call had already
 * ended.
 */
export type TryLeaveCallFunction = () => boolean;

/**
 * Returns the function that ends the call and closes the screen. The call also ends when the screen
 * unmounts or the browser's page closes.
 */
export function useLeaveCall({
  call,
  needsRecord,
  addCallRecord,
}: LeaveCallOptions): TryLeaveCallFunction {
  const navigation = useNavigation();
  // A ref instead of state, because two events can end the call before the next render. The call
  // must end only once.
  const hasEnded = useRef(false);

  /** Ends the call and adds its record. Does nothing if the call has already ended. */
  function endCall(): void {
    if (hasEnded.current) return;
    hasEnded.current = true;
    const ending = call.hangup();
    if (needsRecord) void addCallRecord(call, ending);
  }

  // `CallController` also hangs up when the screen closes, but only `endCall` adds the record of
  // the call. Hanging up twice is safe.
  useRunOnUnmountOrPageClose(endCall);

  // If the call ended while another screen covered this one, close this screen when it reappears.
  useEffect(() => {
    return navigation.addListener('focus', () => {
      if (hasEnded.current) goBackOrToTabs();
    });
  }, [navigation]);

  return function leave() {
    const wasRunning = !hasEnded.current;
    endCall();
    if (wasRunning && navigation.isFocused()) goBackOrToTabs();
    return wasRunning;
  };
}

/**
 * Calls the latest `callback` after the screen has unmounted, and when the browser's page is closed
 * or reloaded.
 */
function useRunOnUnmountOrPageClose(callback: () => void): void {
  const latestCallback = useRef(callback);
  useLayoutEffect(() => {
    latestCallback.current = callback;
  });
  const isMounted = useRef(false);

  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      // React's strict mode unmounts each component and immediately mounts it again. So only call
      // the callback if the screen stays unmounted.
      void Promise.resolve().then(() => {
        if (!isMounted.current) latestCallback.current();
      });
    };
  }, []);

  // Browsers do not unmount the screen when the page is closed or reloaded.
  useEffect(() => {
    if (!isWeb) return undefined;
    const onPageHide = () => latestCallback.current();
    addEventListener('pagehide', onPageHide);
    return () => removeEventListener('pagehide', onPageHide);
  }, []);
}
