import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { API_TOAST, isPhoneTaken, isRefusal, tellFailure } from '../auth/failures';

/**
 * The typed code and its check, which the last digit starts. `check` answers false when it broke
 * off on its way and the same code may be tried again.
 */
export function useCodeEntry(length: number, check: (code: string) => Promise<boolean>) {
  const { t } = useTranslation();
  const [code, showCode] = useState('');
  // A busy phone tells of several keys before the first one is drawn.
  const typed = useRef('');
  const [isVerifying, setIsVerifying] = useState(false);
  const [canRetry, setCanRetry] = useState(false);
  const isBusy = useRef(false);
  const hasFailed = useRef(false);
  // Whoever has gone back reads no more of a code that was wrong.
  useEffect(
    () => () => {
      if (hasFailed.current) toast.dismiss(API_TOAST.id);
    },
    [],
  );

  const setCode = (digits: string) => {
    typed.current = digits;
    showCode(digits);
  };

  const verify = async (complete: string) => {
    if (isBusy.current || complete.length < length) return;
    isBusy.current = true;
    sensorTrack.track('send_verification_code');
    setIsVerifying(true);
    setCanRetry(false);
    toast.loading(t('验证中...'), API_TOAST);
    try {
      const isThrough = await check(complete);
      setCanRetry(!isThrough);
      hasFailed.current = !isThrough;
      // Why it broke off stands in the same place.
      if (isThrough) toast.dismiss(API_TOAST.id);
    } catch (error) {
      hasFailed.current = true;
      tellFailure(error);
      // Nothing is wrong with a code that was sent to somebody else's number.
      if (isPhoneTaken(error)) return;
      if (isRefusal(error)) setCode('');
      else setCanRetry(true);
    } finally {
      setIsVerifying(false);
      isBusy.current = false;
    }
  };

  /** Takes typed, pasted and filled-in text alike. */
  const change = (text: string) => {
    if (isBusy.current) return;
    const digits = text.replace(/\D/g, '').slice(0, length);
    const isNew = digits !== typed.current;
    setCode(digits);
    setCanRetry(false);
    if (isNew) void verify(digits);
  };

  return {
    code,
    change,
    addDigit: (digit: string) => change(typed.current + digit),
    deleteDigit: () => change(typed.current.slice(0, -1)),
    isVerifying,
    canRetry,
    retry: () => verify(code),
  };
}
