import { useEffect, useState } from 'react';
import { atomStore, createPersistedAtom, smsSentTimestampAtom, useAtomValue } from '@/core/state';

const EMAIL_CODE_TTL_MS = 5 * 60_000;

/** The e-mail address that the last code was sent to. Empty if that code was sent by SMS. */
export const codeRecipientEmailAtom = createPersistedAtom('sign_in_code_address', '');

/** Records that a code was sent to an e-mail address, or by SMS if there is no address. */
export function recordSentCode(email = ''): void {
  atomStore.set(codeRecipientEmailAtom, email);
  atomStore.set(smsSentTimestampAtom, Date.now());
}

/**
 * Returns the time at which the last code was sent, by SMS or e-mail. Returns null after a
 * sign-out, so that older codes are ignored.
 */
export const useCodeSentAt = (): number | null => useAtomValue(smsSentTimestampAtom);

/**
 * Returns the e-mail address to which a valid code was sent, or undefined. The address is stored,
 * because phones often close the app while the user is reading the e-mail.
 */
export function useCodeRecipientEmail(): string | undefined {
  const address = useAtomValue(codeRecipientEmailAtom);
  const sentAt = useCodeSentAt();
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (sentAt === null) return undefined;
    // The sign-in form can stay open for a long time, so render it again when the code expires.
    const expiresAt = sentAt + EMAIL_CODE_TTL_MS;
    const timer = setTimeout(() => setNow(expiresAt), expiresAt - Date.now());
    return () => clearTimeout(timer);
  }, [sentAt]);
  const isValid = sentAt !== null && now - sentAt < EMAIL_CODE_TTL_MS;
  return isValid && address ? address : undefined;
}
