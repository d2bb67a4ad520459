import type { BrowserPageTransitionProps } from './stackPageProps';

/**
 * Adds nothing to the page, because phones animate pages themselves. Browsers use
 * `StackPage.web.tsx`.
 */
export const BrowserPageTransition = ({ children }: BrowserPageTransitionProps) => children;
