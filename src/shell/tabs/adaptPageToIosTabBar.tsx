import type { ComponentType } from 'react';

/**
 * Returns the page unchanged in browsers. Phones use `adaptPageToIosTabBar.native.tsx` instead of
 * this file, because the tab bar of iPhones covers the bottom of the page.
 */
export const adaptPageToIosTabBar = (Page: ComponentType): ComponentType => Page;
