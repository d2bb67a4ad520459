import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import { useIsMounted } from '@/ui/kit/useIsMounted';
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

  /**
   * Ends the call and adds its record. Does nothing if the call has already ended. `useTrtcCall`
   * also hangs up when the screen unmounts, but adds no record. Hanging up twice is safe.
   */
  function endCall(): void {
    if (hasEnded.current) return;
    hasEnded.current = true;
    const ending = call.hangup();
    if (needsRecord) void addCallRecord(call, ending);
  }
  useRunOnUnmountOrPageClose(endCall);

  // The call may end while another screen covers this one, or when the browser navigates to another
  // website. Close this screen when the user returns to it.
  useEffect(() => {
    const closeScreenOfEndedCall = () => {
      if (hasEnded.current && navigation.isFocused()) goBackOrToTabs();
    };
    const stopListeningToFocus = navigation.addListener('focus', closeScreenOfEndedCall);
    if (isWeb) addEventListener('pageshow', closeScreenOfEndedCall);
    return () => {
      stopListeningToFocus();
      if (isWeb) removeEventListener('pageshow', closeScreenOfEndedCall);
    };
  }, [navigation]);

  return function leave() {
    const wasRunning = !hasEnded.current;
    endCall();
    if (wasRunning && navigation.isFocused()) goBackOrToTabs();
    return wasRunning;
  };
}

function useRunOnUnmountOrPageClose(callback: () => void): void {
  const runCallback = useEffectEvent(callback);
  const isMounted = useIsMounted();
  useEffect(() => {
    // Browsers do not unmount the screen when the page is closed or reloaded.
    const onPageHide = () => runCallback();
    if (isWeb) addEventListener('pagehide', onPageHide);
    return () => {
      if (isWeb) removeEventListener('pagehide', onPageHide);
      // React's strict mode unmounts each component and immediately mounts it again. So only call
      // the callback if the screen stays unmounted.
      void Promise.resolve().then(() => {
        if (!isMounted()) runCallback();
      });
    };
  }, [isMounted]);
}
