import type { StackPageProps } from './stackPageProps';

/** Adds nothing on phones, where the navigator animates pages. */
export const StackPage = ({ children }: StackPageProps) => children;
