import type { StackPageProps } from './stackPageProps';

/**
 * Adds nothing to the page, because phones animate pages themselves. Browsers use
 * `BrowserPageTransition.web.tsx`.
 */
export const BrowserPageTransition = ({ children }: StackPageProps) => children;
