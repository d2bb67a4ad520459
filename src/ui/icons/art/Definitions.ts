import type { ComponentType, PropsWithChildren } from 'react';
import { Defs } from 'react-native-svg';

/** The library's own type for the browser leaves the children out. */
export const Definitions = Defs as ComponentType<PropsWithChildren>;
