import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import type { TrtcCall } from '../run';
import type { AddCallRecordFunction } from './useCallRecord';

interface LeaveCallOptions {
  call: TrtcCall;
  /** Whether to add a record of the call to the chat if the call ends now. */
  needsRecord: boolean;
  addCallRecord: AddCallRecordFunction;
}

/**
 * Ends the call and closes its screen. Returns false and does nothing if the call had already ended.
 * With `isRecorded`, adds no record of the call to the chat, because the chat already has one.
 */
export type LeaveCallFunction = (options?: { isRecorded?: boolean }) => boolean;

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

  function end(isRecorded: boolean): void {
    hasEnded.current = true;
    const ending = call.hangup();
    if (needsRecord && !isRecorded) void addCallRecord(ending);
  }

  const endOnUnmount = useEffectEvent(() => {
    if (!hasEnded.current) end(false);
  });
  useEffect(() => {
    // Browsers do not unmount the screen when the page is closed or reloaded, so end the call on
    // this event, too.
    const onPageHide = () => endOnUnmount();
    if (isWeb) addEventListener('pagehide', onPageHide);
    return () => {
      if (isWeb) removeEventListener('pagehide', onPageHide);
      endOnUnmount();
    };
  }, []);

  // If the call ended while another screen covered this one, close this screen when it reappears.
  useEffect(() => {
    return navigation.addListener('focus', () => {
      if (hasEnded.current) goBackOrToTabs();
    });
  }, [navigation]);

  return ({ isRecorded = false } = {}) => {
    if (hasEnded.current) return false;
    end(isRecorded);
    if (navigation.isFocused()) goBackOrToTabs();
    return true;
  };
}
