import { useEffect, useState } from 'react';
import { addSignInTokensToFeedbackUrl } from './feedbackUrl';

/**
 * Returns the URL that `WebViewScreen` must load. Adds the user's tokens to a feedback URL, and
 * returns any other URL unchanged. Returns undefined until the tokens are fetched.
 */
export function useFeedbackUrlWithSignInTokens(url?: string): string | undefined {
  const [urlWithTokens, setUrlWithTokens] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    void addSignInTokensToFeedbackUrl(url ?? '').then((resolvedUrl) => {
      if (isCurrent) setUrlWithTokens(resolvedUrl);
    });
    return () => {
      isCurrent = false;
    };
  }, [url]);
  return url && urlWithTokens;
}
