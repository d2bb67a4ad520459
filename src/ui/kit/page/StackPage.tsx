import type { StackPageProps } from './stackPageProps';

/**
 * Adds nothing to the page, because phones animate pages themselves. Browsers use
 * `StackPage.web.tsx`.
 */
export const StackPage = ({ children }: StackPageProps) => children;
