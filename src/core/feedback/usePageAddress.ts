import { useEffect, useState } from 'react';
import { resolvePageAddress } from './feedbackAddress';

/**
 * The address that the web page screen loads for the one that its route names. Undefined while the
 * user is still being signed in there.
 */
export function usePageAddress(address?: string): string | undefined {
  const [signedIn, setSignedIn] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    void resolvePageAddress(address ?? '').then((found) => isCurrent && setSignedIn(found));
    return () => {
      isCurrent = false;
    };
  }, [address]);
  return address && signedIn;
}
