import { useState } from 'react';
import { persistedAtom, smsSentTimestampAtom, useAtomValue } from '@/core/state';

const EMAIL_CODE_TTL_MS = 5 * 60_000;

/** The e-mail address that the last code was sent to. */
export const codeEmailAtom = persistedAtom('sign_in_code_address', '');

/**
 * Returns the e-mail address whose code is still valid, or '' if no code is valid. The address is
 * stored, because phones often close the app while the user looks for the code in the e-mails.
 */
export function useCodeEmail(): string {
  const address = useAtomValue(codeEmailAtom);
  // Null after a sign-out, when no code is valid.
  const sentAt = useAtomValue(smsSentTimestampAtom);
  const [mountedAt] = useState(Date.now);
  return sentAt !== null && mountedAt - sentAt < EMAIL_CODE_TTL_MS ? address : '';
}
