import { router } from 'expo-router';
import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { useScreenTaskStarter } from '@/ui/kit/navigation/useScreenTaskStarter';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { normalizeEmail, sendEmailCode } from '../auth/sendCode';
import { useCodeRecipientEmail } from '../auth/sentCode';
import { cancelSignIn } from '../auth/signInAttempt';
import { useSecondsUntilResend } from './useSecondsUntilResend';

/**
 * Holds the e-mail address that the user is typing, and sends codes to it. Begins with the address
 * to which the last code was sent, if that code is still valid.
 */
export function useEmailCodeRequest() {
  const codeEmail = useCodeRecipientEmail();
  const [address, setAddress] = useState(codeEmail ?? '');
  const countdown = useSecondsUntilResend();
  const { isBusy: isSending, run } = useExclusiveTask();
  const beginWork = useScreenTaskStarter();
  const hasCode = normalizeEmail(address) === codeEmail;
  // The countdown applies only to the address to which a code was sent. If users correct a typo in
  // the address, they can request a code immediately.
  const secondsLeft = hasCode ? countdown : 0;
  const canSend = secondsLeft === 0 && address.trim() !== '';

  const openCodeEntry = () => {
    const email = normalizeEmail(address);
    router.push({ pathname: '/setting/verify-code', params: { email, type: 'login' } });
  };

  const sendAndOpenCodeEntry = async () => {
    if (!canSend) return;
    sensorTrack.click('account_login_click', { content_info: { content: 'email' } });
    // The user has chosen to sign in by e-mail, so cancel a running sign-in with Google or Apple.
    cancelSignIn();
    const { isStillCurrent } = beginWork();
    const isSent = await sendEmailCode(address);
    // If the user has left the screen, do not open the code entry. The user can open it later with a
    // button below the address.
    if (isSent && isStillCurrent()) openCodeEntry();
  };

  return {
    address,
    setAddress,
    /** Whether a code that was sent to this address is still valid. */
    hasCode,
    /** The number of seconds until another code can be sent to this address, or 0. */
    secondsLeft,
    /**
     * Whether a code can be sent to this address. Stays true while a code is being sent, so that the
     * button keeps its colours. `send` then does nothing.
     */
    canSend,
    isSending,
    /** Sends a code and opens the screen to enter it. Never rejects: errors appear in a toast. */
    send: () => run(sendAndOpenCodeEntry),
    openCodeEntry,
  };
}
