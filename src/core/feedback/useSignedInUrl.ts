import { useEffect, useState } from 'react';
import { fetchSignedInUrl } from './feedbackUrl';

/**
 * Returns the URL that the web page screen must load: a feedback URL with the user's tokens, or any
 * other URL unchanged. Returns undefined until the tokens are fetched.
 */
export function useSignedInUrl(url?: string): string | undefined {
  const [signedInUrl, setSignedInUrl] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    void fetchSignedInUrl(url ?? '').then((resolvedUrl) => {
      if (isCurrent) setSignedInUrl(resolvedUrl);
    });
    return () => {
      isCurrent = false;
    };
  }, [url]);
  return url && signedInUrl;
}
