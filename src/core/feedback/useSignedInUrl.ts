import { useEffect, useState } from 'react';
import { resolveSignedInUrl } from './feedbackUrl';

/**
 * Returns the URL that the web page screen loads for the URL in its route. Undefined until the
 * tokens are fetched that sign the user in on the page.
 */
export function useSignedInUrl(url?: string): string | undefined {
  const [signedInUrl, setSignedInUrl] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    void resolveSignedInUrl(url ?? '').then((resolvedUrl) => {
      if (isCurrent) setSignedInUrl(resolvedUrl);
    });
    return () => {
      isCurrent = false;
    };
  }, [url]);
  return url && signedInUrl;
}
