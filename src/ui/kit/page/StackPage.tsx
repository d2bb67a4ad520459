import type { StackPageProps } from './stackPageProps';

/** Phones move their pages by themselves, and know no landmarks. */
export const StackPage = ({ children }: StackPageProps) => children;
