import { useEffect, useState } from 'react';
import { createPersistedAtom, smsSentTimestampAtom, useAtomValue } from '@/core/state';

const EMAIL_CODE_TTL_MS = 5 * 60_000;

/** The e-mail address that the last code was sent to. Empty if that code was sent by SMS. */
export const codeRecipientEmailAtom = createPersistedAtom('sign_in_code_address', '');

/**
 * Returns the e-mail address to which a valid code was sent, or ''. The address is stored, because
 * phones often close the app while the user is reading the e-mail.
 */
export function useCodeRecipientEmail(): string {
  const address = useAtomValue(codeRecipientEmailAtom);
  // When the last sign-in code was sent, by SMS or e-mail. Null after a sign-out, so that older
  // codes are ignored.
  const sentAt = useAtomValue(smsSentTimestampAtom);
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (sentAt === null) return undefined;
    // The sign-in form can stay open for a long time, so render it again when the code expires.
    const expiresAt = sentAt + EMAIL_CODE_TTL_MS;
    const timer = setTimeout(() => setNow(expiresAt), expiresAt - Date.now());
    return () => clearTimeout(timer);
  }, [sentAt]);
  return sentAt !== null && now - sentAt < EMAIL_CODE_TTL_MS ? address : '';
}
