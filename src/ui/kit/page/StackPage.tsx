import type { StackPageProps } from './stackPageProps';

/** Only browsers need this wrapper. On phones, the navigator itself animates the pages. */
export const StackPage = ({ children }: StackPageProps) => children;
