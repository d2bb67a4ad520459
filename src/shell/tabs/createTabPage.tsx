import type { ComponentType } from 'react';

/** Returns the page unchanged. Only the system's tab bar on iPhones needs an adaptation. */
export const createTabPage = (Page: ComponentType): ComponentType => Page;
