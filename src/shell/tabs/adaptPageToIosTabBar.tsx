import type { ComponentType } from 'react';

/**
 * Returns the page unchanged. Only the system's tab bar on iPhones needs changes to the pages,
 * which `createTabPage.native.tsx` makes.
 */
export const adaptPageToIosTabBar = (Page: ComponentType): ComponentType => Page;
