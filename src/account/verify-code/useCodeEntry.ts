import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { API_ERROR_TOAST, isPhoneTaken, isRejectedRequest, showFailure } from '../auth/failures';

/**
 * The state of a code that the user enters. As soon as all digits are there, checks the code.
 * `verifyCode` resolves to false if it was interrupted, so that the same code can be tried again.
 */
export function useCodeEntry(length: number, verifyCode: (code: string) => Promise<boolean>) {
  const { t } = useTranslation();
  const [code, setShownCode] = useState('');
  // Several key presses may arrive before the next render, so the state alone would be outdated.
  const latestCode = useRef('');
  const [isVerifying, setIsVerifying] = useState(false);
  const [canRetry, setCanRetry] = useState(false);
  /** As `isVerifying`, but current between two renders. */
  const isBusy = useRef(false);
  const isErrorShown = useRef(false);
  // Remove the error message when the user leaves the screen.
  useEffect(
    () => () => {
      if (isErrorShown.current) toast.dismiss(API_ERROR_TOAST.id);
    },
    [],
  );

  const setCode = (digits: string) => {
    latestCode.current = digits;
    setShownCode(digits);
  };

  const verifyOnce = async (complete: string) => {
    if (isBusy.current || complete.length < length) return;
    isBusy.current = true;
    sensorTrack.track('send_verification_code');
    setIsVerifying(true);
    setCanRetry(false);
    toast.loading(t('验证中...'), API_ERROR_TOAST);
    try {
      const isAccepted = await verifyCode(complete);
      setCanRetry(!isAccepted);
      isErrorShown.current = !isAccepted;
      // If the check was interrupted, the toast now shows the reason, so keep it.
      if (isAccepted) toast.dismiss(API_ERROR_TOAST.id);
    } catch (error) {
      isErrorShown.current = true;
      showFailure(error);
      // The code is correct, but the phone number belongs to another account. Keep the input.
      if (isPhoneTaken(error)) return;
      if (isRejectedRequest(error)) setCode('');
      else setCanRetry(true);
    } finally {
      setIsVerifying(false);
      isBusy.current = false;
    }
  };

  /** Handles typed, pasted and autofilled text. */
  const change = (text: string) => {
    if (isBusy.current) return;
    const digits = text.replace(/\D/g, '').slice(0, length);
    const isNew = digits !== latestCode.current;
    setCode(digits);
    setCanRetry(false);
    if (isNew) void verifyOnce(digits);
  };

  return {
    code,
    change,
    addDigit: (digit: string) => change(latestCode.current + digit),
    deleteDigit: () => change(latestCode.current.slice(0, -1)),
    isVerifying,
    canRetry,
    retry: () => verifyOnce(code),
  };
}
