import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import {
  API_ERROR_TOAST,
  isPhoneTaken,
  isRejectedRequest,
  showSignInError,
} from '../auth/failures';

/**
 * `unchecked` means that the check has ended without a result. The user can then check the same
 * code again.
 */
type CodeStatus = 'editing' | 'verifying' | 'unchecked';

/**
 * Returns the state of a code that the user enters. Checks the code as soon as all digits are
 * entered, and shows the progress and errors in a toast. `verifyCode` resolves to false if the check
 * was interrupted, so that the user can try the same code again.
 */
export function useCodeEntry(length: number, verifyCode: (code: string) => Promise<boolean>) {
  const { t } = useTranslation();
  const [code, setShownCode] = useState('');
  const [status, setStatus] = useState<CodeStatus>('editing');
  // Several key presses can arrive before the next render. `code` and `status` are then outdated,
  // but these two refs always have the current values.
  const currentCode = useRef('');
  const isVerifying = useRef(false);

  const isErrorShown = useRef(false);
  // Remove the error message when the user leaves the screen.
  useEffect(
    () => () => {
      if (isErrorShown.current) toast.dismiss(API_ERROR_TOAST.id);
    },
    [],
  );

  const setCode = (digits: string) => {
    currentCode.current = digits;
    setShownCode(digits);
  };

  /** Shows why the check has failed. Returns the next status. */
  const handleFailure = (error: unknown): CodeStatus => {
    showSignInError(error);
    // The code is correct, but the phone number belongs to another account. Keep the entered code,
    // and do not offer to check it again.
    if (isPhoneTaken(error)) return 'editing';
    if (!isRejectedRequest(error)) return 'unchecked';
    setCode('');
    return 'editing';
  };

  const verify = async (digits: string) => {
    if (isVerifying.current || digits.length < length) return;
    isVerifying.current = true;
    setStatus('verifying');
    sensorTrack.track('send_verification_code');
    toast.loading(t('验证中...'), API_ERROR_TOAST);
    let nextStatus: CodeStatus = 'editing';
    try {
      const isAccepted = await verifyCode(digits);
      isErrorShown.current = !isAccepted;
      // If the check was interrupted, keep the toast, because it shows the reason.
      if (isAccepted) toast.dismiss(API_ERROR_TOAST.id);
      else nextStatus = 'unchecked';
    } catch (error) {
      isErrorShown.current = true;
      nextStatus = handleFailure(error);
    } finally {
      setStatus(nextStatus);
      isVerifying.current = false;
    }
  };

  /** Handles all input into the text field: typed, pasted and autofilled text. */
  const enterText = (text: string) => {
    if (isVerifying.current) return;
    const digits = text.replace(/\D/g, '').slice(0, length);
    const isNew = digits !== currentCode.current;
    setCode(digits);
    setStatus('editing');
    if (isNew) void verify(digits);
  };

  return {
    code,
    enterText,
    addDigit: (digit: string) => enterText(currentCode.current + digit),
    deleteDigit: () => enterText(currentCode.current.slice(0, -1)),
    isVerifying: status === 'verifying',
    canRetry: status === 'unchecked',
    retry: () => verify(code),
  };
}
