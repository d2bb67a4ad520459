import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { hideToast, toast } from '@/platform/toast';
import {
  ACCOUNT_TOAST_OPTIONS,
  hasClientErrorStatus,
  isPhoneNumberTakenError,
  showSignInError,
} from '../auth/failures';

interface CodeFieldState {
  code: string;
  /**
   * `unchecked` means that the check has ended without a result. The user can then check the same
   * code again.
   */
  status: 'editing' | 'verifying' | 'unchecked';
}

/** Decides what remains of the entered code after its check has failed. */
function getCodeFieldStateAfterFailedCheck(code: string, error: unknown): CodeFieldState {
  // The code is correct, but the phone number belongs to another account. Keep the code, and do not
  // offer to check it again.
  if (isPhoneNumberTakenError(error)) return { code, status: 'editing' };
  if (hasClientErrorStatus(error)) return { code: '', status: 'editing' };
  return { code, status: 'unchecked' };
}

/**
 * Calls `verifyCode` after the last digit. `verifyCode` must reject if the code is wrong, and
 * resolve to false if the sign-in was cancelled or is incomplete.
 */
export function useCodeEntry(length: number, verifyCode: (code: string) => Promise<boolean>) {
  const { t } = useTranslation();
  const [shownEntry, setShownEntry] = useState<CodeFieldState>({ code: '', status: 'editing' });
  // The current entry. After a key press, `shownEntry` is outdated until the next render, so all
  // functions below read this ref.
  const entry = useRef(shownEntry);
  const updateEntry = (changes: Partial<CodeFieldState>) => {
    entry.current = { ...entry.current, ...changes };
    setShownEntry(entry.current);
  };

  /** Whether a toast about a code check may be visible. */
  const hasToast = useRef(false);
  const hideCheckToast = () => {
    if (hasToast.current) hideToast(ACCOUNT_TOAST_OPTIONS.id);
    hasToast.current = false;
  };
  const hideCheckToastOnLeaving = useEffectEvent(hideCheckToast);
  useEffect(() => () => hideCheckToastOnLeaving(), []);

  const verify = async (code: string) => {
    if (entry.current.status === 'verifying' || code.length < length) return;
    updateEntry({ status: 'verifying' });
    sensorTrack.track('send_verification_code');
    hasToast.current = true;
    toast.loading(t('验证中...'), ACCOUNT_TOAST_OPTIONS);
    try {
      const isAccepted = await verifyCode(code);
      // If `isAccepted` is false, the sign-in is not complete. Keep the toast, which may say why.
      if (isAccepted) hideCheckToast();
      updateEntry({ status: isAccepted ? 'editing' : 'unchecked' });
    } catch (error) {
      showSignInError(error);
      updateEntry(getCodeFieldStateAfterFailedCheck(code, error));
    }
  };

  /** Handles all input into the text field: typed, pasted and autofilled text. */
  const enterText = (text: string) => {
    if (entry.current.status === 'verifying') return;
    const code = text.replace(/\D/g, '').slice(0, length);
    // Further digits do not change a complete code. Do not verify the same code again, and keep the
    // status, so that the retry button stays visible.
    if (code === entry.current.code) return;
    updateEntry({ code, status: 'editing' });
    void verify(code);
  };

  return {
    code: shownEntry.code,
    enterText,
    addDigit: (digit: string) => enterText(entry.current.code + digit),
    deleteDigit: () => enterText(entry.current.code.slice(0, -1)),
    isVerifying: shownEntry.status === 'verifying',
    canRetry: shownEntry.status === 'unchecked',
    retry: () => verify(entry.current.code),
  };
}
