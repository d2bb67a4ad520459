import { useState } from 'react';
import { persistedAtom, smsSentTimestampAtom, useAtomValue } from '@/core/state';

const CODE_LIFE_MS = 5 * 60_000;

/** The e-mail address that the last code went to. */
export const codeAddressAtom = persistedAtom('sign_in_code_address', '');

/**
 * Where a code lies that can still be typed, or '' when there is none. It outlives the app, which
 * phones like to close while their user reads the mail.
 */
export function useCodeAddress(): string {
  const address = useAtomValue(codeAddressAtom);
  // A sign-out forgets the time.
  const sentAt = useAtomValue(smsSentTimestampAtom);
  const [openedAt] = useState(Date.now);
  return sentAt !== null && openedAt - sentAt < CODE_LIFE_MS ? address : '';
}
