import type { ComponentType } from 'react';

/** In a browser the client sees failures without standing around the app. */
export const watchRoot = (Root: ComponentType, _dsn: string): ComponentType => Root;
