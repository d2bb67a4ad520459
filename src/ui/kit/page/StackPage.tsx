import type { StackPageProps } from './stackPageProps';

/**
 * Adds nothing on phones, where the navigator itself animates the pages. `StackPage.web.tsx` is the
 * version for browsers.
 */
export const StackPage = ({ children }: StackPageProps) => children;
