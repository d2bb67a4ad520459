import type { ComponentType } from 'react';

/** A tab's page as the tab bar needs it. The app's own bar stands below the pages and needs nothing. */
export const tabPage = (Page: ComponentType): ComponentType => Page;
