import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { isWeb } from '@/platform/device';
import { goBackOrToTabs } from '@/ui/kit';
import type { TrtcCall } from '../run';
import type { HandBack } from './useHandBack';

interface Leaving {
  call: TrtcCall;
  /** Whether a call runs that the chat has no record of. */
  owesRecord: boolean;
  handBack: HandBack;
}

/** Answers whether the user was still in the call. */
export type Leave = (leavesRecord?: boolean) => boolean;

/** Ends the call and leaves its screen, once. So does a step back in the browser, and a reload. */
export function useLeaveCall({ call, owesRecord, handBack }: Leaving): Leave {
  const navigation = useNavigation();
  const hasEnded = useRef(false);

  function end(leavesRecord: boolean): void {
    hasEnded.current = true;
    const ending = call.hangup();
    if (leavesRecord) void handBack(ending);
  }
  const endUnasked = useEffectEvent(() => {
    if (!hasEnded.current) end(owesRecord);
  });
  useEffect(() => {
    const leavePage = () => endUnasked();
    // A page that is closed or loaded anew takes no screen down first.
    if (isWeb) addEventListener('pagehide', leavePage);
    return () => {
      if (isWeb) removeEventListener('pagehide', leavePage);
      leavePage();
    };
  }, []);

  // A call that ends by itself may lie under another screen. It is left when that one is gone.
  useEffect(
    () => navigation.addListener('focus', () => void (hasEnded.current && goBackOrToTabs())),
    [navigation],
  );

  return (leavesRecord = owesRecord) => {
    if (hasEnded.current) return false;
    end(leavesRecord);
    if (navigation.isFocused()) goBackOrToTabs();
    return true;
  };
}
