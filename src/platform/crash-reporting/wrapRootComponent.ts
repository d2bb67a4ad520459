import type { ComponentType } from 'react';

/** In browsers, crash reporting does not need to wrap the root component. */
export const wrapRootComponent = (Root: ComponentType, _dsn: string): ComponentType => Root;
