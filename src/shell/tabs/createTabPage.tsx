import type { ComponentType } from 'react';

/**
 * Returns the page unchanged, because only the system's tab bar on iPhones requires changes to the
 * pages.
 */
export const createTabPage = (Page: ComponentType): ComponentType => Page;
